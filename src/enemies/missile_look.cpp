#include "enemies/missile_look.h"

#include "platform/scene/object.h"

namespace kv {
namespace {

constexpr float kThrownFrom = 5.8f;  // about as far as an enemy's hands are from the player

}  // namespace

KV_COMPONENT(MissileLook);

void MissileLook::OnLateFrame() {
    const Vector3 missile = object->Parent()->Position();
    const float way = Clamp01((kThrownFrom - missile.z) / (kThrownFrom - missileEnd));
    object->SetPosition(missile + shift * way);
}

}  // namespace kv
