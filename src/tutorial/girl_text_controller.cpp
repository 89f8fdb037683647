#include "tutorial/girl_text_controller.h"

#include "platform/interface/image.h"
#include "platform/interface/rect.h"
#include "platform/interface/text.h"

namespace kv {
namespace {

constexpr float kHiddenX = 600.f;
constexpr float kSlideInTime = 0.35f;
constexpr float kTypingDelay = 0.3f;
constexpr float kTypingTime = 0.2f;

constexpr Color Background(float r, float g, float b) { return Color{r, g, b, 241.f} * (1.f / 255.f); }

}  // namespace

KV_COMPONENT(GirlTextController);

void GirlTextController::OnCreate() {
    inst = this;
    shownX = rectTransform->AnchoredPosition().x;
    tweenHintAppear.Set(1.f, [this](float x) { rectTransform->SetAnchoredX(x); });
    tweenHintAppear.onPrepared = [this] { SetActive(true); };
    tweenHintAppear.onComplete = [this] { SetActive(hintAppearing); };
    tweenHintAppear.unscaledDeltaTime = true;
    SetActive(false);
}

void GirlTextController::ShowOpenBoxes(float startDelay) {
    Say("Open boxes to get new equipment", {-37.f, -166.f}, Background(224, 0, 255), startDelay);
}

void GirlTextController::ShowEarnXP(float startDelay) {
    Say("Earn EXP levels to get rewards!", {-28.f, 183.f}, Background(255, 164, 0), startDelay);
}

void GirlTextController::Hide(float time, float startDelay) {
    if (!active) return;
    hintAppearing = false;
    Slide(rectTransform->AnchoredPosition().x, kHiddenX, time, Easing::InQuad::inst, startDelay);
}

void GirlTextController::Say(std::string_view words, Vector2 position, Color background, float startDelay) {
    girlParentTransform->SetAnchoredPosition(position);
    bckImage->color = background;
    typewriter.Type(startDelay + kTypingDelay, tmp, words, kTypingTime);
    hintAppearing = true;
    rectTransform->SetAnchoredX(kHiddenX);
    Slide(kHiddenX, shownX, kSlideInTime, Easing::OutQuad::inst, startDelay);
}

void GirlTextController::Slide(float fromX, float toX, float time, Easing easing, float startDelay) {
    tweenHintAppear.easing = easing;
    tweenHintAppear.SetFrom(fromX);
    tweenHintAppear.SetTo(toX);
    tweenHintAppear.SetTime(time);
    tweenHintAppear.Start(startDelay);
}

void GirlTextController::SetActive(bool onScreen) {
    active = onScreen;
    girlParentTransform->object->SetActive(onScreen);
    if (onScreen) return;
    rectTransform->SetAnchoredX(shownX);
    typewriter.Stop();
}

}  // namespace kv
