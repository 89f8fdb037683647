#pragma once

#include "core/record/prefs_progression.h"
#include "platform/base/signal.h"

namespace kv {

// The player's experience: the levels, and which of their rewards are due. Plain rules over the record, apart from
// what draws them. What a reward consists of, and the giving of it, is its cell's affair.
class Experience {
public:
    static inline PerRun<Experience*> inst;  // the player's own; its menu keeps it
    // What is bought shows at once; what a battle earns, when the menu is back.
    static inline Signal<> levelBought, passActivated;
    static inline Signal<> rewardClaimed;

    void Load(int levelsWithRewards);
    static bool IsAvailable();

    // The levels.
    void AddXpPerBattle();
    void OnXpLvlBoughtForCores();                // the next level, from 0 points
    int PointsPerLvl_get(int level = -1) const;  // needed to leave it; below 0: the present one
    float ShareOf(int points, int level) const;  // of those
    float Progress() const { return ShareOf(xp_points_curr, xp_lvl_curr); }

    // The rewards of the levels, two for each: free, and with the pass. The record knows them by id.
    static constexpr int RewardID(int level, bool korvantis) { return 10 * level + (korvantis ? 1 : 0); }
    XpRewardState StateOf(int rewardID);      // asking stores a reached one as UNLOCKED
    bool CheckRewardAvailable(int rewardID);  // it can be claimed now
    bool ClaimReward(int rewardID);           // false: it can't
    bool HasAvailableReward(int level);       // one of its two
    bool HasAvailableRewards();               // also a bonus

    // The bonus of each track gathers with every level beyond the last that has rewards.
    XpRewardState StateOfBonus(bool korvantis) const;
    int BonusLevels(bool korvantis) const;  // since it was last claimed
    int ClaimBonus(bool korvantis);         // the levels that it pays for; 0: it is not due

    // The pass opens its track, also for the levels already reached.
    static bool ActivatePass();  // false: the player has it
    static bool WaitsForPass(bool korvantis) { return korvantis && !PrefsProgression::xp_korvantis_active; }

    int Xp_Lvl_Max = 0;  // the last level that has rewards
    int xp_lvl_curr = 0, xp_points_curr = 0, xp_reward_times_claimed = 0;
    int pointsPerBattle = 10, pointsPerLvl_min = 30, pointsPerLvl_max = 100, pointsPerLvl_step = 10;

private:
    void Store() const;
    void CountClaim();
};

}  // namespace kv
