#include "enemies/roster_one/flying_monster.h"

#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

constexpr float kFifthLevelHealth = 0.6f;
constexpr float kArrivalTime = 1.f, kSwoopTime = 2.f, kDodgeTime = 1.f, kReturnTime = 0.4f;
constexpr float kBreakGap = 0.85f, kAlteredBreakGap = 0.75f;

}  // namespace

KV_COMPONENT(AngryFlyingMonster);

void AngryFlyingMonster::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, dodgeCondition, attackLightCondition, attackHardCondition, fireCondition, damagedCondition,
                  knockoutCondition, teaseCondition, stunnedCondition);
    contract.Parts(5);
    contract.Attack(attackLightCondition, lightAttackTime);
    contract.Attack(attackHardCondition, hardAttackTime);
}

void AngryFlyingMonster::Init() {
    Enemy::Init();
    BodyParts::Init(*this);
    body.Init(*this);
    intake = {.flash = 3.f,
              .punchedTime = 0.85f,
              .breakCancelsStrike = true,
              .hitSound = {dmgClip, 0.5f, 2, 1.1f},
              .knockOutSound = {dmgClip, 0.6f, 2, 0.875f},
              .onSurvived = [this] { ReturnToPlace(); }};
    Disable();
}

void AngryFlyingMonster::Prepare(const FightSetup& setup) {
    fifthLevel = PlayerPrefsController::level == 5;
    Enemy::Prepare(setup);
    if (fifthLevel) health = getHealthTotal();
    BodyParts::Prepare(*this, setup);
}

void AngryFlyingMonster::Arrive() {
    Enemy::Arrive();
    ScreechAfter(1.4833333f);
    body.Enter(posArrive, posStd, kArrivalTime, curveArrive);
}

Sequence AngryFlyingMonster::ArriveCoroutine() { return Reactions::SwoopIn(*this, {vzhoohClip}); }

void AngryFlyingMonster::Tease() {
    Animate(teaseCondition);
    ScreechAfter(0.1f);
}

void AngryFlyingMonster::ScreechAfter(float seconds) { SoundCue{teaseClip, 1.f, 2, 1.25f}.PlayAfter(seconds, *this); }

void AngryFlyingMonster::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryFlyingMonster::Attack() {
    Enemy::Attack();
    restrictActionsOnAttackCondition = true;
    Strike(Strikes::Choose(*this, allowWeapon()));
}

// It has nothing to shoot with: where a shot is asked for, the talons come.
void AngryFlyingMonster::Strike(DamageType damageType) {
    const DamageType type = damageType == DamageType::HARD ? DamageType::HARD : DamageType::SIMPLE;
    const float breakGap = Strikes::BreakGap(*this, type, kBreakGap, kAlteredBreakGap);
    if (type == DamageType::HARD) {
        body.To(posAttack2, kSwoopTime, curvePunch);
        Strikes::During(*this, 0.9166667f, SoundCue{biteClip, 1.f, 1, 1.25f});
        Strikes::Start(*this, {type, attackHardCondition, hardAttackTime, breakGap});
    } else {
        body.To(posAttack1, kSwoopTime, curveAttack1);
        Strikes::During(*this, 1.1666666f, SoundCue{vzhoohClip});
        Strikes::Start(*this, {type, attackLightCondition, lightAttackTime, breakGap});
    }
}

void AngryFlyingMonster::StrikeItself() {
    if (!Strikes::End(*this)) return;
    if (damageTypeToStrike == DamageType::HARD)
        Strikes::Hit(*this, altered ? 0.33f : 0.32f, 1.5f);
    else
        Strikes::Hit(*this, altered ? 0.27f : 0.26f, 1.25f);
}

bool AngryFlyingMonster::StartBlocking() {
    Animate(dodgeCondition);
    body.By(posDodge, kDodgeTime, curveDodge);
    SoundCue{vzhoohClip, 0.9f, 1, 1.1f}.Play();
    return true;
}

void AngryFlyingMonster::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(damagedCondition);
}

void AngryFlyingMonster::Stun() {
    Enemy::Stun();
    Reactions::Reel(*this, damagedCondition, stunnedCondition);
}

void AngryFlyingMonster::KnockOut() {
    Enemy::KnockOut();
    ReturnToPlace();
    Animate(knockoutCondition);
    Reactions::ShowStars(*this);
}

void AngryFlyingMonster::ReturnToPlace() { body.To(posStd, kReturnTime, Easing::InOutQuad::inst); }

float AngryFlyingMonster::getHealthTotal() const { return fifthLevel ? kFifthLevelHealth : HealthTotalOfVariant(); }

}  // namespace kv
