#pragma once

#include <map>
#include <string>

namespace kv {

// The progress, apart from goods, that a wrong date can cost a player. A higher number is always better. Like a look at
// the calendar, this call begins the current month of challenges.
std::map<std::string, int> DateDependentProgress();

// Moves the calendar ahead by the length of each timer in turn, while the game rests on the map, and names the timers
// that have not ended by then. Use a copy of the record, since this spoils it.
std::string FindEndlessTimers();

}  // namespace kv
