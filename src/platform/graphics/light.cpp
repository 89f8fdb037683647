#include "platform/graphics/light.h"

namespace kv {

KV_COMPONENT(Light);

}  // namespace kv
