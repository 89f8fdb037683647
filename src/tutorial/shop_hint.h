#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class Image;
class Rect;

// The bobbing arrow of the menu lessons, and the shade around what it points at. It stays above all
// screens and follows its target, so no list clips it and no banner or screen shape puts it off.
class ShopHint final : public Component {
public:
    // `angle` is the side of the target on which it stands: 0 above, 90 left, 180 below.
    void Show(Rect* target, float angle, float time);
    void ShowOnMenuBar(Rect* icon);
    void GoToTransform(Rect* target, float angle, float time);  // travels there
    void Hide(Action onComplete, float time);                   // and lets go of its target

    bool showing = false;

    // scene
    Object* arrowTransform = nullptr;  // at the arrow's tip
    Image* arrowRender = nullptr;
    Image* roundHoleSprite = nullptr;
    Curve arrowSwingCurve;

    void Describe(auto& fields) { KV_FIELDS(arrowTransform, arrowRender, roundHoleSprite, arrowSwingCurve); }
    void OnCreate() override;
    void OnFrame() override;

private:
    struct Placement {
        Vector2 middle, hole;
        float angle = 0.f;
    };

    Placement OnTarget() const;
    void Fade(float from, float to, float time);
    void SetAlpha(float value);
    void OnFadeEnd();

    Ref<Rect> followed;
    Placement now, posFrom;
    float angleTo = 0.f, travelled = 1.f, swing = 0.f, alpha = 0.f, alphaFrom = 0.f, alphaTo = 0.f;
    Action onHideComplete;
    TweenValue tweenArrowShow, tweenArrowSwing, tweenPosGo;
};

}  // namespace kv
