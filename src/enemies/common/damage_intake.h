#pragma once

#include <optional>

#include "enemies/common/sound_cue.h"
#include "enemies/enemy_types.h"

namespace kv {

class Enemy;

// How an enemy takes a hit: minions, parts, the strike in progress, health, the bar, and then the
// knock-out or a reaction. The order is the same for all; a type fills in what differs, in its Init.
//
//     intake = {.flash = 3.f, .blockedCondition = blockedCondition, .hitSound = {dmgClip, 0.7f}};
//     void DealDamage(const PlayerHit& hit) override { intake.Take(*this, hit); }
struct DamageIntake {
    void Take(Enemy& enemy, const PlayerHit& hit) const;

    float flash = 1.5f;        // how brightly the body lights up
    float punchedTime = 1.2f;  // for so long after an unblocked hit it does not act
    bool breakEndsBlock = true;
    bool breakCancelsStrike = false;  // however far the strike has come
    int blockedCondition = 0;         // the trigger for a hit on its guard; 0: it shows no reaction

    SoundCue hitSound = {};
    std::optional<float> projectileVolume = {};  // of `hitSound`, where a shot sounds unlike a punch
    SoundCue knockOutSound = {};
    bool birdsAtKnockOut = false;

    Action onPartBroken = {};  // for each part that this hit broke
    Action onFlinch = {};      // right after AnimatePunched, which not every hit gets
    Action onBlocked = {};     // a hit on its guard, after the reaction to it
    Action onSurvived = {};    // every hit that leaves it standing, after the reaction
    Action onKnockOut = {};    // right after KnockOut
};

}  // namespace kv
