#pragma once

#include "combat/damage_type.h"
#include "enemies/common/sound_cue.h"
#include "platform/base/random.h"
#include "platform/base/signal.h"

namespace kv {

class Enemy;

// The steps of an attack, for a type's Attack, Strike and StrikeItself.
namespace Strikes {

// Attack: the choice. A draw from 0 to 1 gives the first kind whose bound it stays below.
template <class Kind>
struct Chance {
    float below;
    Kind kind;
};
template <class Kind>
Kind Roll(std::initializer_list<Chance<Kind>> chances, Kind otherwise) {
    const float draw = Random::Value();
    for (const auto& [below, kind] : chances) {
        if (draw < below) return kind;
    }
    return otherwise;
}

// The bounds of the usual choice between SIMPLE, HARD and, with a weapon, PROJECTILE.
struct Odds {
    float simple = 0.3f, hard = 0.5f;
    float simpleUnarmed = 0.6f;
};
DamageType RollType(bool allowWeapon, Odds odds = {});
DamageType Choose(Enemy& enemy, bool allowWeapon, Odds odds = {});  // rolled, then evened out

// Strike: the wind-up.
struct BreakGap {  // the real seconds in which a hit by the player cancels it
    float standard = 0.7f, altered = 0.6f;
    float heavyShare = 0.8f;  // of that, for all but SIMPLE

    static constexpr BreakGap Always(float seconds) { return {seconds, seconds, 1.f}; }
};
struct WindUp {
    DamageType type;
    int trigger;
    float time;  // until StrikeItself
    BreakGap breakGap = {};
    bool aura = true;  // HARD and PROJECTILE glow meanwhile
};
void Start(Enemy& enemy, const WindUp& windUp);
// So many seconds into the wind-up (sooner in rage), unless the strike is over by then.
void During(Enemy& enemy, float seconds, Action action);
void During(Enemy& enemy, float seconds, SoundCue sound);

// StrikeItself: the impact.
bool End(Enemy& enemy);                                     // false: it was cancelled, and nothing is to follow
void Hit(Enemy& enemy, float damage, float recovery);       // hurts as the strike's type, and recovers
void Fire(Enemy& enemy, bool allowWeapon, float recovery);  // its `weapon`, unless it has lost it meanwhile
void Recover(Enemy& enemy, float recovery);                 // the aura goes out; it may act again after that time

}  // namespace Strikes
}  // namespace kv
