#include "tutorial/shop_hint.h"

#include <cmath>
#include <numbers>

#include "platform/interface/image.h"
#include "platform/interface/rect.h"

namespace kv {
namespace {

constexpr float kQuickFadeTime = 0.15f;
constexpr float kSwingTime = 0.4f;
constexpr float kPauseBetweenSwings = 0.35f;
constexpr float kSwingReach = 30.f;
constexpr Vector2 kSquash{0.1f, -1.f / 6.f};
constexpr float kShade = 90.f / 255.f;
constexpr float kHoleOfScale = 0.6f;  // the clear width of the sprite's hole at scale 1
constexpr float kHoleMargin = 24.f;
constexpr float kSmallestHole = 120.f;  // below this, the shade would not reach the corners

}  // namespace

KV_COMPONENT(ShopHint);

void ShopHint::OnCreate() {
    tweenArrowShow.Set(kQuickFadeTime, [this](float share) { SetAlpha(std::lerp(alphaFrom, alphaTo, share)); });
    tweenArrowShow.onComplete = [this] { OnFadeEnd(); };
    tweenArrowSwing.Set(
        kSwingTime, [this](float share) { swing = share; }, Easing::Curve(arrowSwingCurve));
    tweenArrowSwing.looping = Tween::Looping::REPEAT;
    tweenArrowSwing.SetDelay(kPauseBetweenSwings);
    tweenArrowSwing.unscaledDeltaTime = true;
    tweenPosGo.Set(
        1.f, [this](float share) { travelled = share; }, Easing::InOutQuad::inst);
    OnFadeEnd();
}

void ShopHint::Show(Rect* target, float angle, float time) {
    followed = target;
    angleTo = angle;
    tweenPosGo.Break();
    travelled = 1.f;
    if (!arrowRender->IsEnabled()) tweenArrowSwing.Start();
    showing = true;
    for (Image* image : {arrowRender, roundHoleSprite}) image->SetEnabled(true);
    Fade(0.f, 1.f, time);
}

void ShopHint::ShowOnMenuBar(Rect* icon) { Show(icon, 0.f, kQuickFadeTime); }

void ShopHint::GoToTransform(Rect* target, float angle, float time) {
    if (!showing) return Show(target, angle, time);
    followed = target;
    posFrom = now;
    angleTo = angle;
    travelled = 0.f;
    tweenPosGo.SetTime(time);
    tweenPosGo.Start();
}

void ShopHint::Hide(Action onComplete, float time) {
    if (!object->IsActive()) return;
    onHideComplete = std::move(onComplete);
    showing = false;
    followed = nullptr;
    Fade(alpha, 0.f, time);
}

void ShopHint::Fade(float from, float to, float time) {
    alphaFrom = from;
    alphaTo = to;
    SetAlpha(from);
    tweenArrowShow.SetTime(time);
    tweenArrowShow.Start();
}

void ShopHint::SetAlpha(float value) {
    alpha = value;
    arrowRender->color = Color::White().WithAlpha(alpha);
    roundHoleSprite->color = Color::Black().WithAlpha(alpha * kShade);
}

void ShopHint::OnFadeEnd() {
    if (showing) return;
    for (Image* image : {arrowRender, roundHoleSprite}) image->SetEnabled(false);
    tweenArrowSwing.Break();
    Invoke(std::exchange(onHideComplete, {}));
}

ShopHint::Placement ShopHint::OnTarget() const {
    const auto here = [this](Vector2 corner) {
        const Vector3 point = object->ToLocal(followed->object->ToWorld(Vector3::From(corner)));
        return Vector2{point.x, point.y};
    };
    const Box2 box{here(followed->LocalBox().low), here(followed->LocalBox().high)};
    const auto holeFor = [](float length) { return Max(std::abs(length) + kHoleMargin, kSmallestHole); };
    return {box.Center(), {holeFor(box.Size().x), holeFor(box.Size().y)}, angleTo};
}

void ShopHint::OnFrame() {
    if (followed == nullptr) return;
    const Placement to = OnTarget();
    now = {posFrom.middle + (to.middle - posFrom.middle) * travelled,
           posFrom.hole + (to.hole - posFrom.hole) * travelled,
           posFrom.angle + Tween::SimplifyEulerAxis(to.angle - posFrom.angle) * travelled};
    roundHoleSprite->object->SetLocalPosition(Vector3::From(now.middle));
    roundHoleSprite->object->SetLocalScale({now.hole.x / kHoleOfScale, now.hole.y / kHoleOfScale, 1.f});

    // The tip rests on the rim of the hole, and dips into it.
    const float turn = now.angle * std::numbers::pi_v<float> / 180.f;
    const Vector2 outwards{-std::sin(turn), std::cos(turn)};
    const float rim = 0.5f / Vector2{outwards.x / now.hole.x, outwards.y / now.hole.y}.Length();
    arrowTransform->SetLocalPosition(Vector3::From(now.middle + outwards * (rim - kSwingReach * swing)));
    arrowTransform->SetLocalEuler({0.f, 0.f, now.angle});
    arrowTransform->SetLocalScale({1.f + kSquash.x * swing, 1.f + kSquash.y * swing, 1.f});
}

}  // namespace kv
