#pragma once

#include "core/flow_checker.h"
#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class Button;
class Image;
class Rect;
class Text;

// The veil over an offer that says what its box may hold. It lifts by itself after a moment.
class LBoxDescription final : public Component {
public:
    void Init();
    void Deact();
    bool IsActive() const { return flowChecker.currState != FlowChecker::OFF; }

    // scene
    Rect* rt_ray = nullptr;  // laid out at the left, from where it sweeps to the mirrored place
    std::vector<Text*> texts;
    Button* infoBtn = nullptr;

    void Describe(auto& fields) { KV_FIELDS(rt_ray, texts, infoBtn); }
    void OnLoaded(Reader& reader) override;

private:
    void Toggle();
    void Fade(float shown);
    void OnFaded();

    Image* img_bg = nullptr;
    Button* ownBtn = nullptr;
    float bg_alpha = 1.f;
    float ray_startX = 0.f, ray_deltaX = 0.f;
    FlowChecker flowChecker;
    TweenValue tween_showHide, tween_ray;
};

}  // namespace kv
