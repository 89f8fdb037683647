#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

// The camera's parent. It slides along its z for the lunge of a punch or the recoil of a shot.
class SliderParent : public Component {
public:
    static inline Ref<SliderParent> inst;

    // A negative `timeBack` means as long as the way out.
    void SlideTo(float to, float time, bool returnAfter = false, float timeBack = -1.f);
    void SlideToZero(float time) { SlideTo(0.f, time); }

    void OnCreate() override;

private:
    void AimAt(float to, float time);

    TweenValue tweenSlide{1.f, [this](float z) { object->SetLocalPosition({0.f, 0.f, z}); }, Easing::InOutQuad::inst};
    float returnTime = 0.f;
};

}  // namespace kv
