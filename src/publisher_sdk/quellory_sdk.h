#pragma once

#include <string_view>

namespace kv {

// The names of these values are sent as text.
enum class LevelStatus { start = 0, fail = 1, complete = 2 };
enum class LevelResult { none = 0, win = 1, fail = 2 };

// The publisher's reports of a level's start and end.
struct QuellorySDK {
    static void SendLevelDataStartEvent(int leveNumberStart, int coinsAmount, std::string_view purchaseIDs);
    // Negative `moves` are left out of the report.
    static void SendLevelDataCompleteEvent(LevelStatus status, int levelNumber, LevelResult result, bool if_continue,
                                           int coinsAmount, int moves);
};

}  // namespace kv
