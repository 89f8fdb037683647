#include "platform/interface/image.h"

#include "platform/graphics/sprite.h"

namespace kv {

KV_COMPONENT(Image);

}  // namespace kv
