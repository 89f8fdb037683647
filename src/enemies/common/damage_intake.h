#pragma once

#include <optional>

#include "enemies/common/sound_cue.h"
#include "enemies/enemy_types.h"

namespace kv {

class Enemy;
enum class HitMode;

// How an enemy takes a hit: minions, parts, the strike in progress, health, the bar, and then the
// knock-out or a reaction. The order is the same for all; a type fills in what differs, in its Init.
//
//     intake = {.flash = 3.f, .blockedCondition = blockedCondition, .hitSound = {dmgClip, 0.7f}};
struct DamageIntake {
    void Take(Enemy& enemy, const PlayerHit& hit) const;

    // Single steps, for an intake with an order of its own.
    static void PassToMinions(Enemy& enemy, const PlayerHit& hit);
    static bool Reaches(const Enemy& enemy, const PlayerHit& hit);  // else it is to be ignored
    HitMode HitParts(Enemy& enemy, float damage) const;             // the strongest over all parts
    static void ShowOnBar(const Enemy& enemy, float damage, HitKind kind);
    static void ShowBurst(const Enemy& enemy, float damage, HitMode mode);
    static constexpr float kKnockOutBurst = 100.f;

    float flash = 1.5f;        // how brightly the body lights up
    float punchedTime = 1.2f;  // for so long after an unblocked hit it does not act
    bool breakEndsBlock = true;
    bool breakCancelsStrike = false;  // however far the strike has come
    int blockedCondition = 0;         // the trigger for a hit on its guard; 0: it shows no reaction
    float leastHealth = 0.f;          // above 0 it cannot be knocked out

    SoundCue hitSound = {};
    std::optional<float> projectileVolume = {};  // of `hitSound`, where a shot sounds unlike a punch
    SoundCue knockOutSound = {};
    std::optional<float> knockOutProjectileVolume = {};
    bool birdsAtKnockOut = false;

    // The damage is corrected, and nothing has felt it yet. It may be changed; false ends the hit here.
    std::function<bool(float& damage)> admits = {};
    // The parts and the strike have felt it, the health has not. It may end the block.
    std::function<void(const PlayerHit& hit, float damage)> beforeLoss = {};
    Action onPartBroken = {};  // for each part that this hit broke
    Action onFlinch = {};      // right after AnimatePunched, which not every hit gets
    Action onBlocked = {};     // a hit on its guard, after the reaction to it
    Action onSurvived = {};    // every hit that leaves it standing, after the reaction
    Action onKnockOut = {};    // right after KnockOut
};

}  // namespace kv
