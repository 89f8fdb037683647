#include "enemies/common/strikes.h"

#include "enemies/enemy_controller.h"

namespace kv::Strikes {
namespace {

constexpr float kHeavyBreakGapShare = 0.8f;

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
    enemy.attackBreakTimeGap = windUp.breakGap;
    const bool hard = windUp.type == DamageType::HARD;
    if (windUp.aura && (hard || windUp.type == DamageType::PROJECTILE))
        EnemyController::inst->PlayChargeAura(true, enemy.auraBoneTransform, enemy.auraTransformValues, hard);
    enemy.damageTypeToStrike = windUp.type;
    enemy.attackTime = windUp.time;
    enemy.tweenStrikeItself.SetTime(windUp.time);
    enemy.tweenStrikeItself.Start();
}

float BreakGap(const Enemy& enemy, DamageType type, float standard, float altered) {
    const float gap = enemy.altered ? altered : standard;
    return type == DamageType::SIMPLE ? gap : gap * kHeavyBreakGapShare;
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

void Recover(Enemy& enemy, float recovery) {
    if (enemy.damageTypeToStrike != DamageType::SIMPLE) EnemyController::inst->PlayChargeAura(false);
    enemy.StartSequence(enemy.UnrestrictActionsOnAttackCoroutine(enemy.GetCorrectDelayBetweenActions(recovery)));
}

}  // namespace kv::Strikes
