#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "combat/damage_type.h"
#include "enemies/common/sound_cue.h"
#include "platform/base/random.h"

namespace kv {

class EnemyProjectile;

// A figure that may differ for the altered variant: 0.25f, or {0.25f, 0.26f}.
struct ByVariant {
    constexpr ByVariant(float both = 0.f) : standard(both), altered(both) {}
    constexpr ByVariant(float ofStandard, float ofAltered) : standard(ofStandard), altered(ofAltered) {}
    constexpr float Of(bool isAltered) const { return isAltered ? altered : standard; }

    float standard, altered;
};

// The real seconds from the start of a strike in which a hit by the player cancels it.
struct BreakGap {
    ByVariant seconds = {0.7f, 0.6f};
    float heavyShare = 0.8f;  // of that, for all but SIMPLE

    static constexpr BreakGap Always(float gap) { return {gap, 1.f}; }
};

enum class ChargeAura { BY_TYPE, NONE, PUNCH, FIRE };  // by type: PUNCH for HARD, FIRE for PROJECTILE

// What an enemy chooses between: the three usual damage types, or an enumeration of its own.
struct AttackKind {
    template <class Kind>
    requires std::is_enum_v<Kind>
    constexpr AttackKind(Kind kind) : value(static_cast<int>(kind)) {}
    bool operator==(const AttackKind&) const = default;

    int value;
};

// One attack, from its wind-up to its recovery. A type declares each of its own in OnLoaded:
//
//     contract.Attack({.type = SIMPLE, .trigger = biteCondition, .time = biteAttackTime, .damage = {0.25f, 0.26f},
//                      .recovery = 1.46f, .cue = {0.35f, {biteClip, 1.f, 2}}});
//
// A strike that is cancelled loses all of it but its `blows`.
struct EnemyAttack {
    std::optional<AttackKind> kind = {};  // default: its type
    DamageType type = DamageType::SIMPLE;
    std::function<bool()> when = {};  // asked when its kind is chosen; if not, the next one of that kind comes
    const int trigger = 0;
    const float time = 0.f;  // from its start to StrikeItself
    Action onStart = {};     // most often a move of the body

    ByVariant damage = {};                     // dealt then, as its type
    std::function<float()> damageFactor = {};  // asked then too, since a part may be lost meanwhile
    float leastShare = 0.2f;                   // of the damage, which passes any armour
    float recovery = 0.f;                      // from then until it may act again

    BreakGap breakGap = {};
    ChargeAura aura = ChargeAura::BY_TYPE;
    Cue cue = {};                         // during the wind-up
    std::array<Cue, 2> furtherCues = {};  // after that one

    EnemyProjectile* shot = nullptr;     // leaves at the end
    bool firesWeapon = false;            // so does a shot of its `weapon`, if that is still allowed
    Action onImpact = {};                // whatever else happens at the end
    std::function<float()> flight = {};  // if that hurts: so many seconds later

    std::span<const float> ticks = {};  // seconds into it at which `onTick` hurts; the list outlives the strike
    Action onTick = {};

    // An event of its clip that hurts the player, `flight` seconds later, as its type or another.
    struct Blow {
        std::string_view event;
        float flight = 0.f;
        std::optional<DamageType> type = {};
    };
    std::vector<Blow> blows = {};
};

// An attack whose clip has been checked, which only a contract does. A copy may be given other damage,
// recovery or effects.
class DeclaredAttack : public EnemyAttack {
    friend class RosterContract;
    explicit DeclaredAttack(EnemyAttack attack) : EnemyAttack(std::move(attack)) {}
};

// The choice of an attack: a draw from 0 to 1 gives the first kind whose bound it stays below.
template <class Kind>
struct AttackChance {
    float bound;
    Kind kind;
};
template <class Kind>
Kind RollAttack(std::initializer_list<AttackChance<Kind>> chances, Kind otherwise) {
    const float draw = Random::Value();
    for (const auto& [bound, kind] : chances) {
        if (draw < bound) return kind;
    }
    return otherwise;
}
// The same where a draw that equals a bound still gives its kind.
template <class Kind>
Kind RollAttackUpTo(std::initializer_list<AttackChance<Kind>> chances, Kind otherwise) {
    const float draw = Random::Value();
    for (const auto& [bound, kind] : chances) {
        if (draw <= bound) return kind;
    }
    return otherwise;
}

// The bounds of the usual choice between SIMPLE, HARD and, with a weapon, PROJECTILE.
struct AttackOdds {
    float simple = 0.3f, hard = 0.5f;
    float simpleUnarmed = 0.6f;

    DamageType Roll(bool allowWeapon) const {
        using enum DamageType;
        return allowWeapon ? RollAttack({{simple, SIMPLE}, {hard, HARD}}, PROJECTILE)
                           : RollAttack({{simpleUnarmed, SIMPLE}}, HARD);
    }
};

}  // namespace kv
