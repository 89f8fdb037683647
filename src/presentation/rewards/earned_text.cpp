#include "presentation/rewards/earned_text.h"

#include "platform/interface/text.h"

namespace kv {
namespace {

constexpr float kFadeTime = 0.5f;

}  // namespace

KV_COMPONENT(EarnedText);

void EarnedText::OnCreate() {
    inst = this;
    tweenShowHide.Set(
        kFadeTime, [this](float alpha) { text->color = Color::White().WithAlpha(alpha); }, Easing::InOutQuad::inst);
    tweenShowHide.onComplete = [this] { HideUnlessShowing(); };
}

void EarnedText::HideUnlessShowing() {
    if (!showing) object->SetActive(false);
}

void EarnedText::Show(int score) {
    showing = true;
    object->SetActive(true);
    text->text = "EARNED\n" + std::to_string(score) + " $";
    tweenShowHide.StartFromTo(0.f, 1.f, kFadeTime);
}

void EarnedText::Hide() {
    showing = false;
    if (text->color.a == 0.f)
        tweenShowHide.Break();
    else
        tweenShowHide.StartFromTo(text->color.a, 0.f, kFadeTime);
}

}  // namespace kv
