#include "inventory/loot_boxes/confetti_fullscreen.h"

#include "platform/graphics/particle_system.h"

namespace kv {
namespace {

constexpr float delayTopFx = 1.f;

}  // namespace

KV_COMPONENT(ConfettiFullscreen);

void ConfettiFullscreen::Play() {
    fxLeft->Play();
    fxRight->Play();
    StartSequence(TopFxDelayCrt());
}

Sequence ConfettiFullscreen::TopFxDelayCrt() {
    co_await Seconds(delayTopFx);
    fxTop->Play();
}

}  // namespace kv
