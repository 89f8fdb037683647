#include "combat/weapons/outline_flash.h"

#include "platform/graphics/mesh_renderer.h"

namespace kv {

void OutlineFlash::Init(const Object* piece) {
    constexpr float kWidest = 20.f;
    constexpr float kFadeTime = 1.05f;

    outlined = piece->GetAllInChildren<MeshRenderer>();
    const auto setWidth = [this](float width) {
        for (MeshRenderer* mesh : outlined) mesh->outlineWidth = width;
    };
    tweenOutline.Set(kWidest, 0.f, kFadeTime, setWidth, Easing::InQuad::inst);
}

}  // namespace kv
