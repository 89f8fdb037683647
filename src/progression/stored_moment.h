#pragma once

#include <optional>
#include <string_view>

#include "core/record/prefs_core.h"
#include "platform/base/calendar.h"
#include "platform/base/number_text.h"

namespace kv {

inline constexpr int kSecondsInHour = 60 * 60, kSecondsInDay = 24 * kSecondsInHour;

// A moment in the player's record, under a time id.
struct StoredMoment {
    // None if it was never stored, or is no date.
    std::optional<DateTime> Get() const {
        const std::optional<std::int64_t> ticks = ParseInt64(PrefsCore::GetTimeTicks_byID(timeID));
        return ticks && *ticks >= 0 && *ticks <= DateTime::Largest().ticks ? std::optional(DateTime{*ticks})
                                                                           : std::nullopt;
    }
    void Set(DateTime moment) const { PrefsCore::SetTimeTicks_byID(timeID, ToText(moment.ticks)); }

    std::string_view timeID;
};

// Whole seconds from one moment to a later one; 0 if it is not later.
inline std::int64_t SecondsBetween(DateTime from, DateTime to) {
    return to > from ? (to.ticks - from.ticks) / DateTime::kTicksPerSecond : 0;
}

}  // namespace kv
