#include "presentation/scenery/ambient_trails.h"

#include "platform/graphics/particle_system.h"

namespace kv {

KV_COMPONENT(AmbientTrails);

void AmbientTrails::Play() {
    particleSystem->Play();
    spaceTrails->Play();
}

void AmbientTrails::Stop() {
    particleSystem->Stop();
    spaceTrails->Stop();
}

}  // namespace kv
