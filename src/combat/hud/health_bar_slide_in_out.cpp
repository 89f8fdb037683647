#include "combat/hud/health_bar_slide_in_out.h"

#include "platform/interface/rect.h"

namespace kv {
namespace {

constexpr Vector3 kRotHidden{-180.f, 0.f, 0.f};

}  // namespace

void HealthBarSlideInOut::Init(Rect* bar, float hiddenAbove, Action onHidden) {
    rect = bar;
    posShown = rect->AnchoredPosition();
    posHidden = {0.f, posShown.y + hiddenAbove};  // x is 0, since a bar stands in the middle
    hidden = std::move(onHidden);
    tweenShow.onUpdate = [this](float share) { Place(share); };
    tweenShow.onComplete = [this] {
        if (!slidingIn) hidden();
    };
}

void HealthBarSlideInOut::Start(bool in, float time, Easing easing) {
    slidingIn = in;
    tweenShow.easing = easing;
    tweenShow.StartFromTo(0.f, 1.f, time);
}

void HealthBarSlideInOut::Place(float share) {
    const float moved = Easing::InOutQuad::Evaluate(share);
    rect->SetAnchoredPosition(LerpUnclamped(posShown, posHidden, slidingIn ? 1.f - moved : moved));
    rect->object->SetLocalEuler(kRotHidden * (slidingIn ? 1.f - share : share));
}

}  // namespace kv
