#include "enemies/roster_two/particle_impact.h"

#include <algorithm>

#include "platform/graphics/particle_system.h"

namespace kv {

KV_COMPONENT(ParticleImpact);

void ParticleImpact::PlayEffect(EffectName effectName) const {
    const auto found = std::ranges::find(effects, effectName, &TypeEffect::EffectName);
    if (found == effects.end()) return;
    found->Particle->object->SetActive(true);
    found->Particle->Play();
}

}  // namespace kv
