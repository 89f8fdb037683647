#pragma once

#include "platform/base/per_run.h"

namespace kv {

enum class PowerupType { NONE = -1, DAMAGE = 0, HEALTH = 1, SHIELD = 2 };

// Which fight runs and how it stands: plain data that several floors read. The feature that owns a
// value writes it; the first values describe an ordinary campaign fight on the first planet.
struct Fight {
    static PerRun<Fight> now;

    // the planet map
    bool missionStarted = false;
    int missionNumber = -1;
    bool isBossMission = false;
    bool enemyWithOwnMusic = false;

    // the league
    bool pvpBattleStarted = false;
    int round = 1;
    int numberBattleWin = 0;

    // the calendar
    bool challengeStarted = false;

    // the booster
    PowerupType powerup = PowerupType::NONE;
};

inline PerRun<Fight> Fight::now;

}  // namespace kv
