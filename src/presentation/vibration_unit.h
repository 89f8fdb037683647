#pragma once

#include "platform/base/per_run.h"

namespace kv {

class Vibrator;

// Short pulses of the phone, if the player has left them on.
class VibrationUnit {
public:
    using VibrateResolver = Vibrator;

    static constexpr float minSoundDelay = 0.077f;

    static void Init();  // until then nothing is felt
    static void Vibrate(int millis);

    // At most one pulse in `minDelay` real seconds, so that a shower of coins ticks instead of buzzing.
    static void VibrateSmart(int millis, float minDelay = minSoundDelay) {
        VibrateSmart(millis, lastTimeVibratedStd, minDelay);
    }
    static void VibrateSmart(int millis, TimePoint& lastTimePlayed, float minDelay);
    static void VibrateCleanup() { VibrateSmart(12); }  // not used by the game

    static void VibrateOnEnemyHit(int hitMode);  // 0: no module was hit; 1, 2: one was damaged; 3, 4: destroyed
    static void VibrateLevelLost();

private:
    static inline PerRun<VibrateResolver*> vibrateResolver;
    static inline PerRun<TimePoint> lastTimeVibratedStd;
};

}  // namespace kv
