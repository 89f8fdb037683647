#pragma once

#include <map>
#include <string>

namespace kv {

// What a date can take from a player beside goods, as numbers of which more is better. Reading them opens today's
// month of challenges, as a look at the calendar does.
std::map<std::string, int> DatedProgress();

// Lets the calendar run on while the game rests on the map, by the length of each timer in turn, and names those that
// have not ended by then. The record is not worth keeping afterwards.
std::string TimersThatDoNotEnd();

}  // namespace kv
