#pragma once

#include "platform/base/per_run.h"

namespace kv {

enum class InGameTutorial {
    NONE = -1,
    DODGE_1 = 0,
    DRAG_AIM = 1,
    PUNCH = 2,
    DODGE_2 = 3,
    BLOCK_1 = 4,
    DODGE_3_STRONG = 5,
    BLOCK_2 = 6
};

// The lesson that runs inside a fight. The tutorial writes it.
struct Lesson {
    static inline PerRun<InGameTutorial> inGameTutorial_curr{InGameTutorial::NONE};

    // Nobody is hurt while being taught how not to be.
    static bool TeachesDefence() {
        const InGameTutorial step = inGameTutorial_curr;
        return step != InGameTutorial::NONE && step != InGameTutorial::DRAG_AIM && step != InGameTutorial::PUNCH;
    }
};

}  // namespace kv
