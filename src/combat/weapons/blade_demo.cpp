#include "combat/weapons/blade_demo.h"

#include "presentation/sound_player.h"

namespace kv {
namespace {

constexpr float kHandRiseTime = 0.55f;
constexpr float kSnapTime = 0.15f;
constexpr float kVolume = 1.5f;

}  // namespace

void BladeDemo::Init(ValueCallback extend, float soundPitch) {
    tweenDemo.Set(kSnapTime, extend, Easing::OutQuad::inst);
    pitch = soundPitch;
}

void BladeDemo::Play(Component& weapon, bool withSFX) {
    Stop();
    waiting = weapon.StartSequence(SnapOut(withSFX));
}

void BladeDemo::Stop() {
    waiting.Stop();
    tweenDemo.Break();
}

Sequence BladeDemo::SnapOut(bool withSFX) {
    co_await Seconds(kHandRiseTime);
    tweenDemo.Start();
    if (withSFX) SoundPlayer::inst->PlayBladeSound(kVolume, pitch);
}

}  // namespace kv
