#include "platform/interface/triangle.h"

namespace kv {

KV_COMPONENT(Triangle);

}  // namespace kv
