#include "enemies/roster_one/flying_monster.h"

#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

constexpr int kEasyLevel = 5;
constexpr float kEasyHealth = 0.6f;
constexpr Strikes::BreakGap kBreakGap{.standard = 0.85f, .altered = 0.75f};
constexpr float kSwoopMoveTime = 2.f;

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
    move.Init(*this);
    intake = {.flash = 3.f,
              .punchedTime = 0.85f,
              .breakCancelsStrike = true,
              .hitSound = {dmgClip, 0.5f, 2, 1.1f},
              .knockOutSound = {dmgClip, 0.6f, 2, 0.875f},
              .onSurvived = [this] { move.Recoil(); }};
    Disable();
}

void AngryFlyingMonster::Prepare(const FightSetup& setup) {
    fifthLevel = PlayerPrefsController::level == kEasyLevel;
    Enemy::Prepare(setup);
    if (fifthLevel) health = getHealthTotal();
    BodyParts::Prepare(*this, setup);
}

void AngryFlyingMonster::Arrive() {
    Enemy::Arrive();
    Taunt().PlayAfter(1.4833333f, *this);
    move.Arrive();
}

Sequence AngryFlyingMonster::ArriveCoroutine() { return Reactions::SwoopIn(*this, {vzhoohClip}); }

void AngryFlyingMonster::Tease() {
    Animate(teaseCondition);
    Taunt().PlayAfter(0.1f, *this);
}

void AngryFlyingMonster::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryFlyingMonster::Attack() {
    Enemy::Attack();
    Strike(Strikes::Choose(*this, allowWeapon()));
}

void AngryFlyingMonster::Strike(DamageType damageType) {
    if (damageType == DamageType::HARD) {
        move.To(posAttack2, kSwoopMoveTime, curvePunch);
        Strikes::Start(*this, {damageType, attackHardCondition, hardAttackTime, kBreakGap});
        Strikes::During(*this, 0.9166667f, SoundCue{biteClip, 1.f, 1, 1.25f});
    } else {
        move.To(posAttack1, kSwoopMoveTime, curveAttack1);
        Strikes::Start(*this, {DamageType::SIMPLE, attackLightCondition, lightAttackTime, kBreakGap});
        Strikes::During(*this, 1.1666666f, SoundCue{vzhoohClip});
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
    move.Dodge();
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
    move.Recoil();
    Animate(knockoutCondition);
    Reactions::ShowStars(*this);
}

float AngryFlyingMonster::getHealthTotal() const { return fifthLevel ? kEasyHealth : HealthTotalOfVariant(); }

}  // namespace kv
