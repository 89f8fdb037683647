#pragma once

#include "enemies/common/body_move.h"
#include "enemies/common/damage_intake.h"
#include "enemies/common/stun_spin.h"
#include "enemies/enemy.h"

namespace kv {

class EnemyProjectile;
class ParticleSystem;

// A floating ghost that slashes from either side, whirls, and throws a ball of fire. It never blocks
// but slips away from where the player aims. Stunned, it twirls until a hit sets it upright.
class AngryGhost : public Enemy {
public:
    void Init() override;
    void Prepare(const FightSetup& setup) override;
    void Arrive() override;
    void Tease() override;
    void Disable() override;

    void Attack() override;
    void Strike(DamageType damageType) override;
    void StrikeItself() override;
    bool StartBlocking() override;
    void EndBlocking() override {}
    void AnimateRight(bool right) { Animate(leftCondition, !right); }  // the side of the next slash or dodge

    void DealDamage(const PlayerHit& hit) override { intake.Take(*this, hit); }
    void AnimatePunched() override;
    void Stun() override;
    void KnockOut() override;

    bool allowWeapon() const { return useWeapon(); }

    // scene
    float projectileStartTime = 1.4166666f, spinAttackTime = 1.5833334f, slashAttackTime = 1.1333333f;
    float projectileDamage = 0.35f, spinDamahe = 0.4f, slashDamage = 0.25f;
    Vector3 posStd{0.f, 0.3f, 0.f}, posArrive{0.f, 15.f, 0.f}, posKnockout;
    Vector3 posProjectile{0.f, 0.3f, -1.f}, posSlash{0.f, 0.3f, 1.f}, posDodge{2.5f, 0.3f, 0.f};
    Easing curveArrive, curveKnockout, curveDamaged;  // end at 1
    Easing curveProjectile, curveSlash, curveDodge;   // out and back
    StunTwirl twirl;
    const AudioClip* teaseClip = nullptr;
    const AudioClip* dmgClip = nullptr;
    EnemyProjectile* projectile = nullptr;
    std::vector<ParticleSystem*> smokesFX;

    void Describe(auto& fields) {
        Enemy::Describe(fields);
        KV_FIELDS(projectileStartTime, spinAttackTime, slashAttackTime, projectileDamage, spinDamahe, slashDamage);
        KV_FIELDS(posStd, posArrive, posKnockout, posProjectile, posSlash, posDodge);
        KV_FIELDS(curveArrive, curveKnockout, curveDamaged, curveProjectile, curveSlash, curveDodge);
        KV_FIELDS(twirl, teaseClip, dmgClip, projectile, smokesFX);
    }
    void OnLoaded(Reader& reader) override;

protected:
    Sequence ArriveCoroutine() override;
    virtual Sequence TeseSoundCoroutine();  // the wail of its arrival
    virtual Sequence TeaseSoundCoroutine();

private:
    DamageType RollAttack() const;
    void WindUp(DamageType type, int trigger, float time);
    void StopSmoke();

    int dodgeCondition = 0, projectileCondition = 0, spinCondition = 0, slashCondition = 0;
    AnimatorFlag leftCondition;
    int damageCondition = 0, dieCondition = 0, teaseCondition = 0;
    BodyMove body;
    DamageIntake intake;
};

}  // namespace kv
