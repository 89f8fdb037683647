#pragma once

#include "core/flow_checker.h"
#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class Rect;

// Something that springs up from below the screen and drops back. It is hidden at first, comes only
// when it has quite gone, and goes only when it has quite arrived.
class SlidingPanel : public Component {
public:
    void Hide();
    void Deact();
    bool IsOn() const { return flowChecker.currState == FlowChecker::ON; }  // only then does it take taps
    bool IsOff() const { return flowChecker.currState == FlowChecker::OFF; }

    // scene
    Rect* rt_wrapper = nullptr;  // the moving part, laid out where it is shown
    float time_show;
    float time_hide;
    float posY_hidden;

    void Describe(auto& fields) {
        KV_FIELDS(rt_wrapper, posY_hidden);
        KV_RANGE(time_show, 0.01, 10);
        KV_RANGE(time_hide, 0.01, 10);
    }
    void OnCreate() override;

protected:
    SlidingPanel(float showTime, float hideTime, float hiddenY)
        : time_show(showTime), time_hide(hideTime), posY_hidden(hiddenY) {}

    void SlideIn();
    void RaiseBy(float offsetY);  // above its place in the layout

private:
    virtual void OnArrived() {}

    void Slide(Tween::Direction direction, float time, Easing easing);
    void Place(float shown);
    void OnSlideEnd();

    FlowChecker flowChecker;
    TweenValue tweenShowHide;
    float posY_std = 0.f;
    float deltaY_curr = 0.f;
};

}  // namespace kv
