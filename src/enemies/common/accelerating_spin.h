#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

// Spins a floating thing about its own axes. It takes a second to come up to speed.
class AcceleratingSpin {
public:
    void CheckBeginRotate() {
        if (std::exchange(rotating, true)) return;
        rotSpeed = {};
        tweenRotSpeed.Start();
    }
    void Stop() { rotating = false; }
    void Turn(Object* floating, float factor = 1.f) const {  // called every frame
        if (rotating) floating->Rotate(rotSpeed * (factor * Time::DeltaTime()));
    }

    Vector3 rotSpeedMax;  // degrees a second

private:
    bool rotating = false;
    Vector3 rotSpeed;
    TweenValue tweenRotSpeed{1.f, [this](float share) { rotSpeed = rotSpeedMax * share; }};
};

}  // namespace kv
