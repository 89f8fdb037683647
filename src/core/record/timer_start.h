#pragma once

#include "core/record/stored_moment.h"

namespace kv {

// When a timer began, in the player's record. After a start with a wrong date that may lie ahead of the clock; then the
// timer counts as begun now. What is stored stays: beside it are kept the moments from which it was counted instead,
// each before the last, and the latest that the clock has reached holds. So no timer has more left than its length, and
// a clock that is right again finds what it left.
struct TimerStart {
    std::string_view timeID;
    double mayLieAhead = 0.;  // seconds

    // The widest change of time zone. If a timer's end throws something away, a journey must not bring it early.
    static constexpr double kLongestJourney = 26. * kSecondsInHour;

    // `ifNow` is what would be stored if it began now. None if it never began.
    std::optional<DateTime> Get(DateTime ifNow) const;
    void Set(std::optional<DateTime> start) const;
};

}  // namespace kv
