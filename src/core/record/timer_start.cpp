#include "core/record/timer_start.h"

#include "platform/base/math.h"

namespace kv {
namespace {

constexpr TextKey kCountedFrom{"counted_from_"};

}  // namespace

std::optional<DateTime> TimerStart::Get(DateTime ifNow) const {
    std::optional<DateTime> start = StoredMoment{timeID}.Get();
    if (!start) return start;
    const DateTime latest = Max(ifNow, Calendar::Now().PlusSeconds(mayLieAhead));
    const std::string known = kCountedFrom.Get({timeID});
    const std::vector<std::string_view> moments = Split(known, " ");
    std::string needed;
    for (auto moment = moments.begin(); *start > latest; needed += ToText(start->ticks) + " ")
        start = moment != moments.end() ? MomentFrom(*moment++).value_or(ifNow) : ifNow;
    if (needed != known) kCountedFrom.Set({timeID}, needed, kSaveNow);
    return start;
}

void TimerStart::Set(std::optional<DateTime> start) const {
    if (!kCountedFrom.Get({timeID}).empty()) kCountedFrom.Set({timeID}, "", kSaveLater);
    StoredMoment{timeID}.Set(start);
}

}  // namespace kv
