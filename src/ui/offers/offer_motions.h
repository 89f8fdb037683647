#pragma once

#include <initializer_list>

#include "equipment/item_bump.h"
#include "platform/scene/object.h"
#include "presentation/tween_shorthand.h"

// How offers move, in few words.
namespace kv {

inline void TurnTo(Object* object, float degrees) { object->SetLocalEuler({0.f, 0.f, degrees}); }

// To and fro, for ever.
inline void SetSwinging(TweenValue& tween, float seconds, ValueCallback update) {
    tween.Set(seconds, update, Easing::InOutQuad::inst);
    PingPong(tween);
}

inline void SetRepeating(TweenValue& tween, float seconds, float pause, ValueCallback update) {
    tween.Set(seconds, update);
    Repeat(tween, pause);
}

// Hides its subject now, and brings it in after the delay.
inline void Reveal(TweenValue& tween, float seconds, float delay) {
    tween.onUpdate(0.f);
    Run(tween, Tween::Direction::FORWARD, seconds, delay);
}

inline void BreakAll(std::initializer_list<Tween*> tweens) {
    for (Tween* tween : tweens) tween->Break();
}

}  // namespace kv
