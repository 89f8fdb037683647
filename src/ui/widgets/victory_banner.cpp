#include "ui/widgets/victory_banner.h"

#include "equipment/item_bump.h"
#include "platform/interface/image.h"
#include "presentation/tween_shorthand.h"

namespace kv {
namespace {

constexpr float kUnrollTime = 0.75f;
constexpr float kGlowTime = 1.f;
constexpr float kPauseBetweenGlows = 1.f;
constexpr float kFirstShakeDelay = 1.9f;
constexpr float kShakeTime = 0.4f;
constexpr float kPauseBetweenShakes = 2.986f;
constexpr float kShakeDegrees = 5.f;

}  // namespace

void VictoryBanner::Describe(Fields& fields) { KV_FIELDS(curveShow, imagePurple); }

void VictoryBanner::OnCreate() {
    tweenShow.Set(kUnrollTime, [this](float share) { object->SetLocalScale({curveShow.Evaluate(share), 1.f, 1.f}); });

    const auto glow = [this](float alpha) { SetGlow(alpha); };
    tweenColor.Set(kGlowTime, glow, Easing::InOutQuad::inst);
    tweenColor.looping = Tween::Looping::PING_PONG;
    tweenColor.startState = Tween::State::DELAY;
    tweenColor.SetDelay(kPauseBetweenGlows);

    tweenShakeFX.Set(kShakeTime, [this](float share) {
        const float swing = ItemBump(share);
        object->SetLocalEuler({0.f, 0.f, kShakeDegrees * swing});
    });
    tweenShakeFX.looping = Tween::Looping::REPEAT;
    tweenShakeFX.SetDelay(kPauseBetweenShakes);

    object->SetActive(false);
}

void VictoryBanner::Show() {
    object->SetActive(true);
    tweenShow.Start();
    SetGlow(0.f);
    tweenColor.direction = Tween::Direction::FORWARD;
    tweenColor.Start();
    object->SetLocalEuler({});
    tweenShakeFX.Start(kFirstShakeDelay);
}

void VictoryBanner::Deact() {
    if (!object->IsActiveSelf()) return;
    tweenColor.Break();
    tweenShow.Break();
    tweenShakeFX.Break();
    object->SetActive(false);
}

void VictoryBanner::SetGlow(float alpha) { imagePurple->color = Color::White().WithAlpha(alpha); }

}  // namespace kv
