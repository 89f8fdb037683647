#pragma once

#include "platform/base/calendar.h"
#include "platform/scene/component.h"

namespace kv {

// Counts the sessions, and holds what the level reports tell of the time between two levels.
class PlaytimeCalculator : public Component {
public:
    // Written by the shop and by the advertisements; each report of a level's start begins it afresh.
    struct SinceLevelStart {
        double secondsInStore = 0.;
        int interstitialCalled = 0, interstitialsShow = 0, interstitialsComplete = 0;
        std::string rewardedVideoData = "none";
    };

    static inline PerRun<int> sessionNumber;  // across runs, from 1
    static inline PerRun<DateTime> levelStartDateTime;
    static inline PerRun<DateTime> outsideLevelsSince;  // the end of the last level, at first the session's start
    static PerRun<SinceLevelStart> sinceLevelStart;

    void OnCreate() override;
};

}  // namespace kv
