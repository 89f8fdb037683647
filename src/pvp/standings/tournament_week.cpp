#include "pvp/standings/tournament_week.h"

#include "core/record/timer_start.h"
#include "platform/base/number_text.h"
#include "presentation/kit/widgets.h"

namespace kv {
namespace {

constexpr int kDaysInWeek = 7, kMonday = 1;
constexpr std::int64_t kTicksPerWeek = kDaysInWeek * DateTime::kTicksPerDay;

DateTime ThisMonday() {
    const DateTime today = Calendar::Now().Midnight();
    const int sinceMonday = (today.Weekday() - kMonday + kDaysInWeek) % kDaysInWeek;
    return {today.ticks - sinceMonday * DateTime::kTicksPerDay};
}

}  // namespace

DateTime TournamentWeek::BeginThisWeek(std::string_view timeID) {
    const DateTime start = ThisMonday();
    TimerStart{timeID}.Set(start);
    return start;
}

std::optional<DateTime> TournamentWeek::StoredStart(std::string_view timeID) {
    return TimerStart{timeID, TimerStart::kLongestJourney}.Get(ThisMonday());
}

DateTime TournamentWeek::EndOf(DateTime start) { return {start.ticks + kTicksPerWeek}; }

std::string TournamentWeek::TimeLeftText(double secondsLeft) {
    const auto seconds = static_cast<std::int64_t>(secondsLeft);
    const std::int64_t days = seconds / kSecondsInDay;
    const std::string clock = ClockText(seconds % kSecondsInDay);
    if (days == 0) return clock;
    return ToText(days) + (days == 1 ? " day  " : " days ") + clock.substr(0, clock.rfind(':'));
}

}  // namespace kv
