#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "combat/damage_type.h"
#include "enemies/enemy_types.h"

// Fills the listed fields with the ids of the animator's parameters, by position. Parameter k must be
// named as field k without its "Condition", and be a bool where the field is an AnimatorFlag.
#define KV_PARAMETERS(validator, ...) (validator).BindParameters(#__VA_ARGS__, __VA_ARGS__)

namespace kv {

class Animator;
class Enemy;
class RosterEnemy;
struct EnemyAttack;

// Checks in a type's OnLoaded what the type needs of its data file, so that an enemy that would hang or
// miss its blows in a fight is refused when it is built.
//
//     RosterEnemyDataValidator validator(*this, context);
//     KV_PARAMETERS(validator, idleCondition, biteCondition, stunnedCondition);
//     validator.RequireParts(6);
//     validator.AddAttack({.trigger = biteCondition, .time = biteAttackTime, .damage = 0.25f, .recovery = 1.46f});
class EnemyDataValidator {
public:
    EnemyDataValidator(Enemy& checked, LoadContext& loadContext);
    // For a SmallCreature, which is not an Enemy.
    EnemyDataValidator(const Animator& checked, LoadContext& loadContext) : animator(&checked), context(loadContext) {}

    template <class... Id>
    void BindParameters(std::string_view fieldNames, Id&... ids) {
        int position = 0;
        (Bind(position++, NextName(fieldNames), ids), ...);
    }
    void RequireParts(int least) const;  // at least this many bodyParts
    // The trigger's clips must last until the impact, and then end by themselves.
    void RequireAttackClip(int trigger, float impact) const;
    // The trigger's clips must hurt the player by this event, `flight` seconds after it: the enemy can then
    // foretell the blow. Without a `type`, the blow has that of the strike.
    void RequireBlow(int trigger, std::string_view operation, float flight = 0.f,
                     std::optional<DamageType> type = {}) const;
    // Each of the trigger's clips must call this operation.
    void RequireEvent(int trigger, std::string_view operation) const;
    void RequireEvents(int trigger, std::initializer_list<std::string_view> inOrder) const;
    float RequireEventWithin(int trigger, std::string_view operation, float seconds) const;  // returns its time
    void RequireEnd(int trigger) const;
    void RequireLoop(int trigger) const;

private:
    static std::string_view NextName(std::string_view& fieldNames);  // takes "bite" from "biteCondition, idleCondition"
    void Bind(int position, std::string_view name, int& trigger) const;
    void Bind(int position, std::string_view name, AnimatorFlag& flag) const;
    void NoteAttack(int trigger) const;

    const Animator* animator;
    Enemy* enemy = nullptr;

protected:
    LoadContext& context;
};

// For an ordinary enemy, which can do only the attacks that it adds here.
class RosterEnemyDataValidator : public EnemyDataValidator {
public:
    RosterEnemyDataValidator(RosterEnemy& checked, LoadContext& loadContext);
    void AddAttack(EnemyAttack attack) const;

private:
    using EnemyDataValidator::RequireBlow;  // private here: an attack lists its own `blows`

    RosterEnemy& owner;
};

}  // namespace kv
