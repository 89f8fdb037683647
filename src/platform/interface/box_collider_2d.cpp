#include "platform/interface/box_collider_2d.h"

namespace kv {

KV_COMPONENT(BoxCollider2D);

}  // namespace kv
