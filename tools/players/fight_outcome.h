#pragma once

#include <cstdint>

namespace kv {

class Engine;

// How a fight went, for whoever measures the balance.
struct FightOutcome {
    // Steps the engine until a fight has begun and ended; somebody else must play it. Throws if none begins.
    static FightOutcome WatchNext(Engine& engine);
    static constexpr float kLongestFight = 300.f;  // seconds; after that it hangs

    bool IsQuiet() const { return blows == 0 && hits == 0; }

    int enemy = -1;  // none: the player never got here
    bool won = false, hung = false;
    int begun = 0;            // the enemy's attacks
    int blows = 0;            // those that came through, dodged or not
    int hits = 0;             // that the robot took, from whomever
    std::uint64_t kinds = 0;  // a bit for each of the enemy's `attackTriggers` that it used
    float seconds = 0.f;
    float hurt = 0.f;  // the share of its health that the robot lost
};

}  // namespace kv
