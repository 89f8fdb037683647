#pragma once

#include "presentation/tween.h"

namespace kv {

// Which of a pair of parts an enemy still has: hands, claws, or a shell and a gun. It reads as the
// type's own enumeration, whose four values it is given.
//
//     HandState<State::FULL, State::LEFT_HAND_MISSING, State::RIGHT_HAND_MISSING, State::NO_HANDS> integrityState;
//     if (integrityState == State::NO_HANDS) ...
template <auto Both, auto LeftMissing, auto RightMissing, auto None>
struct HandState {
    bool hasLeft = true, hasRight = true;

    void Reset() { *this = {}; }
    int Count() const { return hasLeft + hasRight; }
    // The side of a one-handed blow: the one that is left, else by a coin.
    bool ChooseLeft() const { return hasLeft != hasRight ? hasLeft : Tween::RandomBoolean(); }

    operator decltype(Both)() const {
        if (hasLeft) return hasRight ? Both : RightMissing;
        return hasRight ? LeftMissing : None;
    }
};

}  // namespace kv
