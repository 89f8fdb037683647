#pragma once

#include "presentation/tween.h"

namespace kv {

// Starts a tween that serves for the way in and the way out.
inline void Run(Tween& tween, Tween::Direction direction, float seconds, float startDelay = -1.f) {
    tween.direction = direction;
    tween.SetTime(seconds);
    tween.Start(startDelay);
}

// Makes a tween go on for ever, with a pause between its runs.
inline void Repeat(Tween& tween, float pause = 0.f) {
    tween.looping = Tween::Looping::REPEAT;
    tween.SetDelay(pause);
}
inline void PingPong(Tween& tween, float pause = 0.f) {
    tween.looping = Tween::Looping::PING_PONG;
    tween.SetDelay(pause);
}

}  // namespace kv
