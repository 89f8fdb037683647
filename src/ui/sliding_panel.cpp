#include "ui/sliding_panel.h"

#include "platform/interface/rect.h"

namespace kv {

void SlidingPanel::OnCreate() {
    posY_std = rt_wrapper->AnchoredPosition().y;
    RaiseBy(0.f);
    tweenShowHide.Set(time_show, [this](float shown) { Place(shown); });
    tweenShowHide.onComplete = [this] { OnSlideEnd(); };
    Deact();
}

void SlidingPanel::SlideIn() {
    if (!IsOff()) return;
    flowChecker.currState = FlowChecker::FLOW_TO_ON;
    object->SetActive(true);
    Slide(Tween::Direction::FORWARD, time_show, Easing::OutBack::inst);
}

void SlidingPanel::Hide() {
    if (!IsOn()) return;
    flowChecker.currState = FlowChecker::FLOW_TO_OFF;
    Slide(Tween::Direction::BACKWARD, time_hide, Easing::InQuad::inst);
}

void SlidingPanel::Deact() {
    flowChecker.currState = FlowChecker::OFF;
    object->SetActive(false);
}

void SlidingPanel::RaiseBy(float offsetY) {
    deltaY_curr = posY_std + offsetY - posY_hidden;
    if (IsOn()) Place(1.f);
}

void SlidingPanel::Slide(Tween::Direction direction, float time, Easing easing) {
    tweenShowHide.direction = direction;
    tweenShowHide.easing = easing;
    tweenShowHide.SetTime(time);
    tweenShowHide.Start();
}

void SlidingPanel::Place(float shown) { rt_wrapper->SetAnchoredPosition({0.f, posY_hidden + deltaY_curr * shown}); }

void SlidingPanel::OnSlideEnd() {
    if (flowChecker.currState == FlowChecker::FLOW_TO_OFF) {
        Deact();
    } else if (flowChecker.currState == FlowChecker::FLOW_TO_ON) {
        flowChecker.currState = FlowChecker::ON;
        OnArrived();
    }
}

}  // namespace kv
