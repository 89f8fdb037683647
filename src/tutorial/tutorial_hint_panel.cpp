#include "platform/base/number_text.h"
#include "platform/interface/image.h"
#include "platform/interface/rect.h"
#include "platform/interface/text.h"
#include "tutorial/tutorial_controller.h"

namespace kv {
namespace {

constexpr float kHiddenX = -600.f;
constexpr float kDissolveTime = 0.3f;
constexpr float kArrowSwingTime = 0.681f;
constexpr float kPauseBetweenSwings = 0.55f;
constexpr Vector2 kArrowSwing{0.f, -20.f};
constexpr std::size_t kLongestCaption = 64;  // bytes

}  // namespace

void TutorialController::BuildPanelTweens() {
    hintPosStd = rectTransform->AnchoredPosition();
    hintPosHiddenLeft = {kHiddenX, hintPosStd.y};
    tweenHintAppear.Set(1.f,
                        [this](float share) { rectTransform->SetAnchoredPosition(hintPosFrom + hintPosDiff * share); });
    tweenHintAppear.onPrepared = [this] { hintActive = true; };
    tweenHintAppear.onComplete = [this] { OnSlideEnd(); };

    tweenHintHide.Set(1.f, 0.f, kDissolveTime);
    tweenHintHide.tweenEvent = {[this] { hintActive = false; }, 1.f};

    tweenTextAppear.Set(1.f);
    tweenTextAppear.looping = Tween::Looping::REPEAT;
    tweenTextAppear.onPrepared = [this] { TypeNextCharacter(); };
    for (std::string* typed : {&textAppearCurr, &dodgeCaption.text->text}) typed->reserve(kLongestCaption);

    arrowPosFrom = tmpArrowDodge->GetRect()->AnchoredPosition();
    const auto swing = [this](float share) { SwingArrow(share); };
    tweenArrowDodgeSwing.Set(kArrowSwingTime, swing, Easing::Curve(arrowSwingCurve));
    tweenArrowDodgeSwing.looping = Tween::Looping::REPEAT;
    tweenArrowDodgeSwing.SetDelay(kPauseBetweenSwings);

    for (Tween* tween : {&tweenHintAppear, &tweenHintHide, &tweenTextAppear, &tweenArrowDodgeSwing})
        tween->unscaledDeltaTime = true;
}

void TutorialController::ShowHint(float time) {
    hintAppearing = true;
    Slide(hintPosHiddenLeft, hintPosStd, time, Easing::OutQuad::inst, 0.f);
}

void TutorialController::HideHint(Action completeAction, float time, float startDelay) {
    hintAppearing = false;
    hintHideCompleteAction = std::move(completeAction);
    Slide(rectTransform->AnchoredPosition(), hintPosHiddenLeft, time, Easing::InQuad::inst, startDelay);
}

void TutorialController::Slide(Vector2 from, Vector2 to, float time, Easing easing, float delay) {
    hintPosFrom = from;
    hintPosDiff = to - from;
    tweenHintAppear.easing = easing;
    tweenHintAppear.SetTime(time);
    tweenHintAppear.Start(delay);
}

void TutorialController::OnSlideEnd() {
    if (!hintAppearing) {
        Invoke(std::exchange(hintHideCompleteAction, {}));
        rectTransform->SetAnchoredPosition(hintPosStd);
        tweenTextAppear.Break();
    } else if (dodgeCaption.IsShown()) {
        tweenArrowDodgeSwing.Start();
    } else {
        tweenArrowDodgeSwing.Break();
    }
}

void TutorialController::DissolveHintAction(ValueCallback updateAction, Action completeAction) {
    hintAppearing = false;
    tweenHintHide.onUpdate = updateAction;
    tweenHintHide.onComplete = std::move(completeAction);
    tweenHintHide.Start();
}

void TutorialController::ShowText(float startDelay, Text* target, std::string_view text, float time,
                                  Action onComplete) {
    tmpTextAppear = target;
    textAppearCurr = text;
    textAppearLength = CharacterCount(text);
    textAppearID = 0;
    target->text.clear();
    tweenTextAppear.SetTime(time / static_cast<float>(Max(textAppearLength, 1)));
    tweenTextAppear.onComplete = std::move(onComplete);
    tweenTextAppear.Start(startDelay);
}

void TutorialController::TypeNextCharacter() {
    if (textAppearID < textAppearLength) tmpTextAppear->text = FirstCharacters(textAppearCurr, ++textAppearID);
    if (textAppearID == textAppearLength) tweenTextAppear.Finish();
}

void TutorialController::SwingArrow(float share) {
    tmpArrowDodge->GetRect()->SetAnchoredPosition(arrowPosFrom + kArrowSwing * share);
}

}  // namespace kv
