#include "enemies/roster_one/ghost.h"

#include "combat/hud/screen_overlays.h"
#include "combat/observable_parent.h"
#include "enemies/common/toolbox.h"
#include "enemies/enemy_projectile.h"

namespace kv {
namespace {

constexpr float kArrivalTime = 1.f, kDodgeTime = 1.f, kReturnTime = 0.4f, kSinkTime = 1.f;
constexpr float kSlashMoveTime = 2.f, kThrowMoveTime = 2.2f, kProjectileFlyTime = 0.4f;
constexpr float kBreakGap = 0.7f;  // of both variants

}  // namespace

KV_COMPONENT(AngryGhost);

void AngryGhost::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, dodgeCondition, projectileCondition, spinCondition, slashCondition, leftCondition,
                  damageCondition, dieCondition, teaseCondition);
    contract.Attack(projectileCondition, projectileStartTime);
    contract.Attack(spinCondition, spinAttackTime);
    contract.Attack(slashCondition, slashAttackTime);
}

void AngryGhost::Init() {
    Enemy::Init();
    BodyParts::Init(*this);
    body.Init(*this);
    projectile->Init([this] { InflictDamageToThePlayer(projectileDamage, DamageType::PROJECTILE); },
                     kProjectileFlyTime);
    intake = {.flash = 3.f,
              .punchedTime = 0.6f,
              .breakCancelsStrike = true,
              .hitSound = {dmgClip, 1.7f, 2, 0.65f},
              .projectileVolume = 1.f,
              .knockOutSound = {dmgClip, 2.f, 2, 0.5f},
              .onFlinch = [this] { body.To(posStd, kReturnTime, curveDamaged, BodyMove::kUpright); },
              .onKnockOut = [this] { StopSmoke(); }};
    Disable();
}

void AngryGhost::Prepare(const FightSetup& setup) {
    Enemy::Prepare(setup);
    StopSmoke();
    twirl.Reset();
    BodyParts::Prepare(*this, setup);
}

void AngryGhost::Arrive() {
    Enemy::Arrive();
    for (ParticleSystem* smoke : smokesFX) smoke->Play();
    StartSequence(TeseSoundCoroutine());
    body.Enter(posArrive, posStd, kArrivalTime, curveArrive);
}

Sequence AngryGhost::ArriveCoroutine() { return Reactions::SwoopIn(*this); }

Sequence AngryGhost::TeseSoundCoroutine() {
    co_await Seconds(kArrivalTime);
    WhiteScreenLightning::inst->PlayEffect(1.f);
    SoundCue{teaseClip}.Play();
}

void AngryGhost::Tease() {
    Animate(teaseCondition);
    WhiteScreenLightning::inst->PlayEffect(1.f);
    StartSequence(TeaseSoundCoroutine());
}

Sequence AngryGhost::TeaseSoundCoroutine() {
    co_await Seconds(0.1f);
    SoundCue{teaseClip}.Play();
}

void AngryGhost::Disable() {
    Enemy::Disable();
    StopSmoke();
    BodyParts::Disable(*this);
}

void AngryGhost::StopSmoke() {
    for (ParticleSystem* smoke : smokesFX) smoke->Stop();
}

void AngryGhost::Attack() {
    Enemy::Attack();
    restrictActionsOnAttackCondition = true;
    Strike(CorrectDamageType(RollAttack(), allowWeapon()));
}

DamageType AngryGhost::RollAttack() const {
    const float draw = Random::Value();
    if (!allowWeapon()) return draw < 0.8f ? DamageType::SIMPLE : DamageType::HARD;
    if (draw <= 0.4f) return DamageType::SIMPLE;
    return draw <= 0.75f ? DamageType::PROJECTILE : DamageType::HARD;
}

void AngryGhost::Strike(DamageType damageType) {
    if (damageType == DamageType::PROJECTILE) {
        body.To(posProjectile, kThrowMoveTime, curveProjectile);
        WindUp(damageType, projectileCondition, projectileStartTime);
    } else if (damageType == DamageType::HARD) {
        Strikes::During(*this, 1.3333334f, [] { SoundPlayer::inst->PlaySwing(1.1f, 0.8f); });
        WindUp(damageType, spinCondition, spinAttackTime);
    } else {
        AnimateRight(Tween::RandomBoolean());
        body.To(posSlash, kSlashMoveTime, curveSlash);
        Strikes::During(*this, 1.f, [] { SoundPlayer::inst->PlaySwing(1.f); });
        WindUp(DamageType::SIMPLE, slashCondition, slashAttackTime);
    }
}

void AngryGhost::WindUp(DamageType type, int trigger, float time) {
    Strikes::Start(*this, {type, trigger, time, Strikes::BreakGap(*this, type, kBreakGap, kBreakGap)});
}

void AngryGhost::StrikeItself() {
    if (!Strikes::End(*this)) return;
    if (damageTypeToStrike == DamageType::SIMPLE) {
        Strikes::Hit(*this, slashDamage, 1.2f);
    } else if (damageTypeToStrike == DamageType::HARD) {
        Strikes::Hit(*this, spinDamahe, 1.5f);
    } else {
        projectile->Shoot();
        Strikes::Recover(*this, 1.4f);
    }
}

bool AngryGhost::StartBlocking() {
    const bool right = ObservableParent::inst->isFacedToLeft();
    AnimateRight(right);
    Animate(dodgeCondition);
    body.To({right ? -posDodge.x : posDodge.x, posDodge.y, posDodge.z}, kDodgeTime, curveDodge);
    SoundPlayer::inst->PlayWzhooh(0.9f);
    return true;
}

void AngryGhost::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(damageCondition);
    twirl.Unwind();
}

void AngryGhost::Stun() {
    Enemy::Stun();
    Animate(damageCondition);
    twirl.Start(stunnedTime);
}

void AngryGhost::KnockOut() {
    Enemy::KnockOut();
    body.To(posKnockout, kSinkTime, curveKnockout, BodyMove::kUpright);
    Animate(dieCondition);
    twirl.Unwind();
}

}  // namespace kv
