#pragma once

#include "platform/base/signal.h"

namespace kv {

enum class DailyTask {
    COMPLETE_MISSIONS,
    PLAY_PVP,
    FIGHT_BOSS,
    BREAK_ENEMY_PARTS,
    BLOCK_HIT,
    DODGE_HIT,
    OPEN_BOXES,
    UPGRADE_EQUIPMENT,
    MERGE_EQUIPMENT,
    LEVEL_UP,
    COLLECT_PATROL
};

// How anything that the player does counts towards a daily mission.
struct DailyProgress {
    static inline Signal<DailyTask, int> reported;  // the missions listen, and know which of them save at once

    static void Report(DailyTask task, int amount = 1) { reported.Raise(task, amount); }
};

}  // namespace kv
