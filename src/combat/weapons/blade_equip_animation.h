#pragma once

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

// A weapon that has just been put into a hand shows off: after a moment its blade snaps out.
class BladeEquipAnimation {
public:
    void Init(ValueCallback extend, float soundPitch);  // extend: 0 drawn in, 1 out
    void Play(Component& weapon, bool withSFX);         // ends when the weapon is put away
    void Stop();

private:
    Sequence SnapOut(bool withSFX);

    TweenValue tweenDemo;
    SequenceHandle waiting;
    float pitch = 1.f;
};

}  // namespace kv
