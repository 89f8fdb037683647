#pragma once

#include "presentation/decoration.h"
#include "presentation/tween.h"

// The few ways in which the things on the map set up and start their tweens.
namespace kv {

// To and fro for ever, easing at both ends.
inline void SetPingPong(TweenValue& tween, float seconds, ValueCallback update) {
    tween.Set(seconds, update, Easing::InOutQuad::inst);
    tween.looping = Tween::Looping::PING_PONG;
}

inline void SetRepeating(TweenValue& tween, float seconds, float pause, ValueCallback update) {
    tween.Set(seconds, update);
    tween.looping = Tween::Looping::REPEAT;
    tween.SetDelay(pause);
}

inline void Run(TweenValue& tween, Tween::Direction direction, float seconds, Easing easing, float delay) {
    tween.direction = direction;
    tween.easing = easing;
    tween.SetTime(seconds);
    tween.Start(delay);
}

inline void RunForward(TweenValue& tween, float seconds, Easing easing = {}, float delay = -1.f) {
    Run(tween, Tween::Direction::FORWARD, seconds, easing, delay);
}

inline void RunBackward(TweenValue& tween, float seconds, Easing easing = {}, float delay = -1.f) {
    Run(tween, Tween::Direction::BACKWARD, seconds, easing, delay);
}

inline bool RanBackward(const TweenValue& tween) { return tween.direction == Tween::Direction::BACKWARD; }

inline void StartEitherWay(TweenValue& tween) {
    tween.direction = Decoration::Toss() ? Tween::Direction::FORWARD : Tween::Direction::BACKWARD;
    tween.Start();
}

}  // namespace kv
