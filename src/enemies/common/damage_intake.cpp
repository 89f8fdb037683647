#include "enemies/common/damage_intake.h"

#include "combat/hit_effects.h"
#include "combat/hud/health_bar.h"
#include "core/game_state.h"
#include "enemies/enemy.h"
#include "enemies/modules/enemy_module.h"
#include "presentation/sound_player.h"
#include "presentation/vibration_unit.h"

namespace kv {
namespace {

constexpr float kFlinchInterval = 0.3f;  // real seconds, across all enemies
constexpr float kKnockOutBurst = 100.f;

void ShowBurst(const Enemy& enemy, float damage, HitMode mode) {
    EnemyHitAddVFX::inst->Play(PunchFX::inst->object->Position(), damage, enemy.damageParticlesGradient(),
                               static_cast<int>(mode));
}

HitMode HitParts(const DamageIntake& knobs, Enemy& enemy, float damage) {
    HitMode strongest = HitMode::MISSED;
    for (EnemyModule* part : enemy.bodyParts) {
        const HitMode mode = part->HitHighlighted(damage);
        strongest = Max(strongest, mode);
        if (!IsBreak(mode)) continue;
        if (knobs.breakEndsBlock) enemy.blocking = false;
        if (knobs.breakCancelsStrike) enemy.CheckPunchCancel(true);
        Invoke(knobs.onPartBroken);
    }
    return strongest;
}

void LoseHealth(const DamageIntake& knobs, Enemy& enemy, float damage, HitKind kind) {
    enemy.health -= damage;
    enemy.HightLightEnemy(knobs.flash);
    if (enemy.health < Enemy::minHealthMargin) enemy.health = 0.f;
    HealthBar::inst->SetVal(enemy.getHealthPercent(), true, damage * 100.f, static_cast<int>(kind));
}

void Fall(const DamageIntake& knobs, Enemy& enemy, HitMode mode) {
    enemy.KnockOut();
    Invoke(knobs.onKnockOut);
    ShowBurst(enemy, kKnockOutBurst, mode);
    knobs.knockOutSound.Play();
    if (knobs.birdsAtKnockOut) SoundPlayer::inst->PlayBirds();
    VibrationUnit::Vibrate(50);
}

void Parry(const DamageIntake& knobs, Enemy& enemy) {
    if (knobs.blockedCondition != 0) {
        enemy.Animate(knobs.blockedCondition);
        SoundPlayer::inst->PlayEnemyBlocked();
        VibrationUnit::Vibrate(35);
    }
    Invoke(knobs.onBlocked);
}

void Stagger(const DamageIntake& knobs, Enemy& enemy, float damage, bool projectile, HitMode mode) {
    if (Tween::AllowLimitedAction(Enemy::lastTimeColorBlinked, kFlinchInterval) && !enemy.attackStarted) {
        enemy.AnimatePunched();
        Invoke(knobs.onFlinch);
    }
    enemy.Shake(damage);
    enemy.restrictActionsOnPunchedCondition = true;
    enemy.After(knobs.punchedTime, [&enemy] { enemy.restrictActionsOnPunchedCondition = false; });

    SoundCue sound = knobs.hitSound;
    if (projectile) sound.volume = knobs.projectileVolume.value_or(sound.volume);
    sound.Play();
    VibrationUnit::VibrateOnEnemyHit(static_cast<int>(mode));
}

}  // namespace

void DamageIntake::Take(Enemy& enemy, const PlayerHit& hit) const {
    if (enemy.isMinion) {
        for (const int id : hit.minionID) enemy.DealDamageMinion(hit.damage, id);
    }
    if (hit.rayMinion || enemy.knockedOut || GameState::current != GameStateType::ACTIVE) return;

    HitKind kind = HitKind::PLAIN;
    const float damage = enemy.GetCorrectedDamage(hit.damage, hit.projectile, hit.crit, kind);
    const HitMode mode = HitParts(*this, enemy, damage);
    enemy.CheckPunchCancel(false);
    LoseHealth(*this, enemy, damage, kind);
    if (enemy.health <= 0.f) return Fall(*this, enemy, mode);

    if (enemy.blocking)
        Parry(*this, enemy);
    else
        Stagger(*this, enemy, damage, hit.projectile, mode);
    Invoke(onSurvived);
    ShowBurst(enemy, damage, mode);
}

}  // namespace kv
