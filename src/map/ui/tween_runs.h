#pragma once

#include "presentation/decoration.h"
#include "presentation/tween_shorthand.h"

// The few ways in which the things on the map set up and start their tweens.
namespace kv {

// To and fro for ever, easing at both ends.
inline void SetPingPong(TweenValue& tween, float seconds, ValueCallback update) {
    tween.Set(seconds, update, Easing::InOutQuad::inst);
    PingPong(tween);
}

inline void SetRepeating(TweenValue& tween, float seconds, float pause, ValueCallback update) {
    tween.Set(seconds, update);
    Repeat(tween, pause);
}

inline void RunForward(TweenValue& tween, float seconds, Easing easing = {}, float delay = -1.f) {
    tween.easing = easing;
    Run(tween, Tween::Direction::FORWARD, seconds, delay);
}

inline void RunBackward(TweenValue& tween, float seconds, Easing easing = {}, float delay = -1.f) {
    tween.easing = easing;
    Run(tween, Tween::Direction::BACKWARD, seconds, delay);
}

inline bool RanBackward(const TweenValue& tween) { return tween.direction == Tween::Direction::BACKWARD; }

inline void StartEitherWay(TweenValue& tween) {
    tween.direction = Decoration::Toss() ? Tween::Direction::FORWARD : Tween::Direction::BACKWARD;
    tween.Start();
}

}  // namespace kv
