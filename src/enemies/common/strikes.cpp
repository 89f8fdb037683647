#include "enemies/common/strikes.h"

#include "enemies/enemy_controller.h"
#include "enemies/modules/enemy_weapon.h"

namespace kv::Strikes {
namespace {

float BreakGapOf(const WindUp& windUp, bool altered) {
    const float gap = altered ? windUp.breakGap.altered : windUp.breakGap.standard;
    return windUp.type == DamageType::SIMPLE ? gap : gap * windUp.breakGap.heavyShare;
}

template <class Step>
Sequence IfStillStriking(Enemy& enemy, float seconds, Step step) {
    co_await Seconds(seconds / enemy.attackTimeScaleCurr());
    if (enemy.attackStarted) step();
}

}  // namespace

DamageType RollType(bool allowWeapon, Odds odds) {
    using enum DamageType;
    return allowWeapon ? Roll({{odds.simple, SIMPLE}, {odds.hard, HARD}}, PROJECTILE)
                       : Roll({{odds.simpleUnarmed, SIMPLE}}, HARD);
}

DamageType Choose(Enemy& enemy, bool allowWeapon, Odds odds) {
    return enemy.CorrectDamageType(RollType(allowWeapon, odds), allowWeapon);
}

void Start(Enemy& enemy, const WindUp& windUp) {
    enemy.Animate(windUp.trigger);
    enemy.attackStarted = true;
    enemy.attackStartTime = Time::RealTime();
    enemy.attackBreakTimeGap = BreakGapOf(windUp, enemy.altered);
    const bool hard = windUp.type == DamageType::HARD;
    if (windUp.aura && (hard || windUp.type == DamageType::PROJECTILE))
        EnemyController::inst->PlayChargeAura(true, enemy.auraBoneTransform, enemy.auraTransformValues, hard);
    enemy.damageTypeToStrike = windUp.type;
    enemy.attackTime = windUp.time;
    enemy.tweenStrikeItself.SetTime(windUp.time);
    enemy.tweenStrikeItself.Start();
}

void During(Enemy& enemy, float seconds, Action action) {
    enemy.StartSequence(IfStillStriking(enemy, seconds, std::move(action)));
}

void During(Enemy& enemy, float seconds, SoundCue sound) {
    enemy.StartSequence(IfStillStriking(enemy, seconds, [sound] { sound.Play(); }));
}

bool End(Enemy& enemy) { return std::exchange(enemy.attackStarted, false); }

void Hit(Enemy& enemy, float damage, float recovery) {
    enemy.InflictDamageToThePlayer(damage, enemy.damageTypeToStrike);
    Recover(enemy, recovery);
}

void Fire(Enemy& enemy, bool allowWeapon, float recovery) {
    if (allowWeapon) enemy.weapon->Fire();
    Recover(enemy, recovery);
}

void Recover(Enemy& enemy, float recovery) {
    if (enemy.damageTypeToStrike != DamageType::SIMPLE) EnemyController::inst->PlayChargeAura(false);
    enemy.StartSequence(enemy.UnrestrictActionsOnAttackCoroutine(enemy.GetCorrectDelayBetweenActions(recovery)));
}

}  // namespace kv::Strikes
