#pragma once

#include "platform/base/calendar.h"

namespace kv {

struct VipPeriod {
    DateTime start, end;  // the end is no part of it
};

// What has been paid of the daily or of the weekly grant in a period.
struct VipTally {
    std::optional<DateTime> lastBoundary;  // none: not even the first grant
    int count = 0;                         // the grants after the first
};

struct VipDues {
    int units = 0;
    VipTally tally;  // once they are paid
    DateTime next;   // when the one after them falls due
};

// The first grant is due at the start, and one more with each whole unit of time. What was missed is paid together;
// a check after the end pays one fewer, and leaves that one to a check before the end.
VipDues DuesOf(const VipPeriod& period, const VipTally& paid, std::int64_t unitTicks, DateTime now);

}  // namespace kv
