#pragma once

#include "core/record/stored_moment.h"

namespace kv {

inline constexpr int kSecondsInHour = 60 * 60, kSecondsInDay = 24 * kSecondsInHour;

// Whole seconds from one moment to a later one; 0 if it is not later.
inline std::int64_t SecondsBetween(DateTime from, DateTime to) {
    return to > from ? (to.ticks - from.ticks) / DateTime::kTicksPerSecond : 0;
}

}  // namespace kv
