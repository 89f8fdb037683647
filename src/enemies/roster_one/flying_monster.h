#pragma once

#include "enemies/common/body_move.h"
#include "enemies/common/damage_intake.h"
#include "enemies/enemy.h"

namespace kv {

// A winged beast that swoops in with its talons, or for a bite. It never blocks but darts aside, and
// every hit knocks it back to its place. At level 5, where the player first meets it, it is frail.
class AngryFlyingMonster : public Enemy {
public:
    void Init() override;
    void Prepare(const FightSetup& setup) override;
    void Arrive() override;
    void Tease() override;
    void Disable() override;

    void Attack() override;
    void Strike(DamageType damageType) override;  // it has no shot: all but HARD is the talons
    void StrikeItself() override;
    bool StartBlocking() override;

    void DealDamage(const PlayerHit& hit) override { intake.Take(*this, hit); }
    void AnimatePunched() override;
    void Stun() override;
    void KnockOut() override;

    float getHealthTotal() const override;
    bool allowWeapon() const { return useWeapon(); }

    // scene
    float lightAttackTime = 1.3333334f, hardAttackTime = 1.5f;
    BodyMove move;
    Vector3 posAttack1, posAttack2;   // where the talons and the bite take it
    Easing curveAttack1, curvePunch;  // out and back
    const AudioClip* teaseClip = nullptr;
    const AudioClip* vzhoohClip = nullptr;
    const AudioClip* biteClip = nullptr;
    const AudioClip* dmgClip = nullptr;

    void Describe(auto& fields) {
        Enemy::Describe(fields);
        move.Describe(fields);
        KV_FIELDS(lightAttackTime, hardAttackTime, posAttack1, posAttack2, curveAttack1, curvePunch);
        KV_FIELDS(teaseClip, vzhoohClip, biteClip, dmgClip);
    }
    void OnLoaded(Reader& reader) override;

private:
    Sequence ArriveCoroutine() override;
    Sequence KnockOutCoroutine() override { co_return; }  // too light to shake the ground
    SoundCue Taunt() const { return {teaseClip, 1.f, 2, 1.25f}; }

    int dodgeCondition = 0, attackLightCondition = 0, attackHardCondition = 0, fireCondition = 0;
    int damagedCondition = 0, knockoutCondition = 0, teaseCondition = 0;
    AnimatorFlag stunnedCondition;
    bool fifthLevel = false;
    DamageIntake intake;
};

}  // namespace kv
