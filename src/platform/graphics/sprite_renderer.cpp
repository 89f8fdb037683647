#include "platform/graphics/sprite_renderer.h"

namespace kv {

KV_COMPONENT(SpriteRenderer);

Bounds SpriteRenderer::WorldBounds() const {
    return Bounds{{}, Vector3::From(size / 2.f)}.Transformed(object->WorldMatrix());
}

}  // namespace kv
