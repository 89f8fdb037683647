#pragma once

#include <cstdint>

namespace kv {

// How a figure moves into the pose of a key. Data writes the names in lower case.
enum class PoseEasing : std::uint8_t {
    SMOOTH,  // starts and stops gently
    LINEAR,
    IN,      // gathers speed: a fall, a blow
    OUT,     // loses speed
    SNAP,    // nearly all the way at once
    BACK,    // overshoots and settles
    BOUNCE,  // lands and rebounds
    STEP,    // jumps when the key is reached
};

float Ease(PoseEasing easing, float share);

}  // namespace kv
