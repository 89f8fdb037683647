#pragma once

#include "core/record/prefs_core.h"
#include "platform/base/calendar.h"
#include "platform/base/number_text.h"

namespace kv {

inline constexpr int kSecondsInHour = 60 * 60, kSecondsInDay = 24 * kSecondsInHour;

// Whole seconds from one moment to a later one; 0 if it is not later.
inline std::int64_t SecondsBetween(DateTime from, DateTime to) {
    return to > from ? (to.ticks - from.ticks) / DateTime::kTicksPerSecond : 0;
}

// None if the text is no date.
inline std::optional<DateTime> MomentFrom(std::string_view text) {
    const std::optional<std::int64_t> ticks = ParseInt64(text);
    if (!ticks || *ticks < 0 || *ticks > DateTime::Largest().ticks) return std::nullopt;
    return DateTime{*ticks};
}

// A date and time in the player's record, under a time id.
struct StoredMoment {
    std::string_view timeID;

    std::optional<DateTime> Get() const { return MomentFrom(PrefsCore::TIME_TICKS_ID_KEY.View({timeID})); }
    void Set(std::optional<DateTime> moment) const {
        PrefsCore::SetTimeTicks_byID(timeID, moment ? ToText(moment->ticks) : "");
    }
};

}  // namespace kv
