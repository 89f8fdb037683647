#include "enemies/roster_one/ghost.h"

#include "combat/hud/screen_overlays.h"
#include "combat/observable_parent.h"
#include "enemies/common/toolbox.h"
#include "enemies/enemy_projectile.h"

namespace kv {
namespace {

constexpr Strikes::BreakGap kBreakGap{.standard = 0.7f, .altered = 0.7f};
constexpr float kSlashMoveTime = 2.f, kThrowMoveTime = 2.2f, kProjectileFlyTime = 0.4f;

}  // namespace

KV_COMPONENT(AngryGhost);

AngryGhost::AngryGhost() {
    move.posStd = {0.f, 0.3f, 0.f};
    move.posArrive = {0.f, 15.f, 0.f};
    move.posDodge = {2.5f, 0.3f, 0.f};
}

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
    move.Init(*this);
    projectile->Init([this] { InflictDamageToThePlayer(projectileDamage, DamageType::PROJECTILE); },
                     kProjectileFlyTime);
    intake = {.flash = 3.f,
              .punchedTime = 0.6f,
              .breakCancelsStrike = true,
              .hitSound = {dmgClip, 1.7f, 2, 0.65f},
              .projectileVolume = 1.f,
              .knockOutSound = {dmgClip, 2.f, 2, 0.5f},
              .onFlinch = [this] { move.Recoil(); },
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
    After(1.f, [this] {
        WhiteScreenLightning::inst->PlayEffect(1.f);
        SoundCue{teaseClip}.Play();
    });
    move.Arrive();
}

Sequence AngryGhost::ArriveCoroutine() { return Reactions::SwoopIn(*this); }

void AngryGhost::Tease() {
    Animate(teaseCondition);
    WhiteScreenLightning::inst->PlayEffect(1.f);
    SoundCue{teaseClip}.PlayAfter(0.1f, *this);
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
        move.To(posProjectile, kThrowMoveTime, curveProjectile);
        Strikes::Start(*this, {damageType, projectileCondition, projectileStartTime, kBreakGap});
    } else if (damageType == DamageType::HARD) {
        Strikes::Start(*this, {damageType, spinCondition, spinAttackTime, kBreakGap});
        Strikes::During(*this, 1.3333334f, [] { SoundPlayer::inst->PlaySwing(1.1f, 0.8f); });
    } else {
        AnimateRight(Tween::RandomBoolean());
        move.To(posSlash, kSlashMoveTime, curveSlash);
        Strikes::Start(*this, {DamageType::SIMPLE, slashCondition, slashAttackTime, kBreakGap});
        Strikes::During(*this, 1.f, [] { SoundPlayer::inst->PlaySwing(1.f); });
    }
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
    move.To(Scale(move.posDodge, {right ? -1.f : 1.f, 1.f, 1.f}), BodyMove::kDodgeTime, move.curveDodge);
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
    move.Fall();
    Animate(dieCondition);
    twirl.Unwind();
}

}  // namespace kv
