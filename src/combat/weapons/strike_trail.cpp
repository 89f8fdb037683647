#include "combat/weapons/strike_trail.h"

#include "platform/graphics/particle_system.h"
#include "platform/graphics/trail_renderer.h"

namespace kv {

void StrikeTrail::Init(const Object* weapon) {
    constexpr float kSparksShare = 0.3f;

    trails = weapon->GetAllInChildren<TrailRenderer>();
    ShowTrails(/*shown=*/false);
    tweenTrail.onComplete = [this] { ShowTrails(/*shown=*/false); };
    particleSparks = weapon->GetInChildren<ParticleSystem>();
    if (particleSparks != nullptr) tweenTrail.tweenEvent = {[this] { particleSparks->Stop(); }, kSparksShare};
}

void StrikeTrail::Play() {
    ShowTrails(/*shown=*/true);
    tweenTrail.Start();
    if (particleSparks != nullptr) particleSparks->Play();
}

void StrikeTrail::ShowTrails(bool shown) {
    for (TrailRenderer* trail : trails) trail->SetEnabled(shown);
}

}  // namespace kv
