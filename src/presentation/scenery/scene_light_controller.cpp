#include "presentation/scenery/scene_light_controller.h"

#include "platform/graphics/sky.h"
#include "platform/graphics/sprite.h"

namespace kv {

KV_COMPONENT(SceneLightController);

}  // namespace kv
