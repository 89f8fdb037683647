#include "bosses/boss_weapon.h"

#include "bosses/enemy_boss.h"
#include "platform/graphics/particle_system.h"

namespace kv {

KV_COMPONENT(EnemyShortWeapon);

void MissileFlight::Start(Object* flier, Vector3 target, float seconds, Easing easing, Action onArrival) {
    missile = flier;
    posFrom = flier->Position();
    posTo = target;
    if (facesTarget) flier->LookAt(target);
    const auto move = [this](float v) {
        if (missile) missile->SetPosition(Lerp(posFrom, posTo, Clamp01(v)));
    };
    tween.Set(seconds, move, easing);
    tween.onComplete = std::move(onArrival);
    tween.Start();
}

void EnemyBossWeaponAbstract::Describe(Fields& fields) {
    KV_FIELDS(_attackType, _attackWeapoEffects, _attackShotPoint);
    KV_FIELDS(_comboAttackWeapoEffects, _continuingAttackWeapoEffects);
    KV_FIELDS(_chargeAttackWeapoEffects, _counterAttackWeapoEffects);
    KV_RANGE(_missileMoveDuration, 0.05, 10);
}

void EnemyBossWeaponAbstract::Init(EnemyBossAbstract* boss) {
    enemyBossAbstract = boss;
    boss->dismissed.Connect(this, [this] { PutAway(); });
    OnInit();
}

void EnemyBossWeaponAbstract::BreakAttack() {
    PlayEffect(false);
    if (enemyBossAbstract->knockedOut) firing.Stop();
    if (!firing.IsRunning()) PutAway();
}

void EnemyBossWeaponAbstract::PlayEffects(EnemyBossAttackType attackType, bool state) {
    using enum EnemyBossAttackType;
    switch (attackType) {
        case Combo: return PlayEffects(_comboAttackWeapoEffects, state);
        case Continuing: return PlayEffects(_continuingAttackWeapoEffects, state);
        case ChargedUnavoidable: return PlayEffects(_chargeAttackWeapoEffects, state);
        case Counter: return PlayEffects(_counterAttackWeapoEffects, state);
        default: return;
    }
}

void EnemyBossWeaponAbstract::PlayEffects(std::span<ParticleSystem* const> particles, bool state) {
    for (ParticleSystem* effect : particles) state ? effect->Play() : effect->Stop();
}

void EnemyBossWeaponAbstract::Hurt(EnemyBossAttackType hitsAs) const {
    enemyBossAbstract->InflictDamageToThePlayer(hitsAs);
}

void EnemyBossWeaponAbstract::HurtAfter(float seconds, EnemyBossAttackType hitsAs, Action then) {
    enemyBossAbstract->ExpectHits(hitsAs, seconds);
    Fire(Land(seconds, hitsAs, std::move(then)));
}

void EnemyBossWeaponAbstract::Fire(Sequence shots) {
    firing.Stop();
    firing = StartSequence(std::move(shots));
}

Sequence EnemyBossWeaponAbstract::Land(float seconds, EnemyBossAttackType hitsAs, Action then) const {
    co_await Seconds(seconds);
    Hurt(hitsAs);
    then();
}

void EnemyShortWeapon::Shot() {
    _shortMissile->object->SetPosition(_attackShotPoint->Position());
    _shortMissile->object->LookAt(kPlayersFace);
    _shortMissile->Play();
    Hurt(_attackType);
}

}  // namespace kv
