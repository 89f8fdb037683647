#include "enemies/roster_one/black_knight.h"

#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

using enum AngryBlackKnight::BlackKnightIntegrityState;

constexpr int kShield = 0, kAxe = 5;
constexpr int kLessonLevel = 4;
constexpr float kLessonHealth = 0.8f, kLessonBreakGap = 0.85f;
constexpr float kBareHandedShare = 0.7f;
constexpr float kLightStepTime = 2.65f, kHardStepTime = 3.35f, kStepBackTime = 0.5f;
constexpr float kTimeBetweenBangs = 0.5f;

}  // namespace

KV_COMPONENT(AngryBlackKnight);

void AngryBlackKnight::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, idleCondition, axeLightCondition, axeHardCondition, stunCondition, stunnedCondition,
                  teasingCondition, blockCondition, blockedCondition, damagedCondition, knockoutCondition,
                  punchCondition);
    contract.Parts(6);
    contract.Attack(axeLightCondition, axeLightAttackTime);
    contract.Attack(axeHardCondition, axeHardAttackTime);
}

void AngryBlackKnight::Init() {
    Enemy::Init();
    BodyParts::Init(*this, {{kShield, [this] { OnShieldTossed(); }}, {kAxe, [this] { OnAxeTossed(); }}});
    move.Init(*this, animator->object);  // his minions and his bar stay where they are
    move.alongside = [this](float v) { axeParentTansform->SetLocalEuler(weaponAxeRotFrom + weaponAxeRotDiff * v); };
    intake = {.flash = 3.f,
              .blockedCondition = blockedCondition,
              .hitSound = {dmgClip, 0.7f},
              .projectileVolume = 0.4f,
              .knockOutSound = {dmgClip, 0.7f, 2, 0.8f},
              .onSurvived = [this] { StepBack(); }};
    colorWhiteBlink = Color{3.5f, 3.5f, 3.5f, 3.5f};
    Disable();
}

void AngryBlackKnight::Prepare(const FightSetup& setup) {
    fourthLevel = PlayerPrefsController::level == kLessonLevel;
    Enemy::Prepare(setup);
    if (fourthLevel) {
        health = getHealthTotal();
        firstHardAttackFired = false;
    }
    BodyParts::Prepare(*this, setup);
    integrityState = FULL;
}

void AngryBlackKnight::Lose(BlackKnightIntegrityState missing) {
    if (integrityState == FULL)
        integrityState = missing;
    else if (integrityState == missing)
        integrityState = EMPTY;
}

void AngryBlackKnight::Arrive() {
    Enemy::Arrive();
    BangShieldTwiceAfter(1.4833333f);
    axeParentTansform->SetLocalEuler(weaponAxeRotSafe);
    TurnAxeTo(weaponAxeRotSafe);
    move.Enter(posArrive, posStd, landingTime, {});
}

void AngryBlackKnight::Tease() {
    Animate(teasingCondition);
    BangShieldTwiceAfter(0.5f);
}

void AngryBlackKnight::BangShieldTwiceAfter(float seconds) {
    for (const float delay : {seconds, seconds + kTimeBetweenBangs})
        After(delay, [] { SoundPlayer::inst->PlayFists(false); });
}

void AngryBlackKnight::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryBlackKnight::Attack() {
    Enemy::Attack();
    restrictActionsOnAttackCondition = true;
    DamageType type = Strikes::RollType(allowWeapon(), {.simple = 0.5f, .hard = 0.7f});
    if (fourthLevel && !std::exchange(firstHardAttackFired, true)) type = DamageType::HARD;
    Strike(CorrectDamageType(type, allowWeapon()));
}

void AngryBlackKnight::Strike(DamageType damageType) {
    const DamageType type = damageType == DamageType::HARD ? DamageType::HARD : DamageType::SIMPLE;
    const float breakGap = fourthLevel ? kLessonBreakGap : Strikes::BreakGap(*this, type);
    if (type == DamageType::HARD) {
        StepIn(kHardStepTime, curveAxeHard, weaponAxeRotSafe);
        Strikes::Start(*this, {type, axeHardCondition, axeHardAttackTime, breakGap});
    } else {
        StepIn(kLightStepTime, curveAxeLight, {});
        Strikes::Start(*this, {type, axeLightCondition, axeLightAttackTime, breakGap});
    }
}

void AngryBlackKnight::StrikeItself() {
    if (!Strikes::End(*this)) return;
    const float share = integrityState == AXE_MISSING || integrityState == EMPTY ? kBareHandedShare : 1.f;
    const bool hard = damageTypeToStrike == DamageType::HARD;
    if (fourthLevel)
        Strikes::Hit(*this, (hard ? 0.3f : 0.22f) * share, hard ? 2.45f : 1.78f);
    else if (hard)
        Strikes::Hit(*this, (altered ? 0.52f : 0.48f) * share, 2.2f);
    else
        Strikes::Hit(*this, (altered ? 0.26f : 0.24f) * share, 1.53f);
}

void AngryBlackKnight::StepIn(float time, const Curve& curve, Vector3 axeAngles) {
    TurnAxeTo(axeAngles);
    move.Enter(posStd, posStd + posAxeLight, time, Easing::Curve(curve));
}

void AngryBlackKnight::StepBack() {
    TurnAxeTo(weaponAxeRotSafe);
    move.To(posStd, kStepBackTime, Easing::InOutQuad::inst);
}

void AngryBlackKnight::TurnAxeTo(Vector3 angles) {
    weaponAxeRotFrom = axeParentTansform->LocalEuler();
    weaponAxeRotDiff = FoldAngles(angles - weaponAxeRotFrom);
}

bool AngryBlackKnight::StartBlocking() {
    if (fourthLevel) return false;
    blocking = true;
    Animate(blockCondition);
    return true;
}

void AngryBlackKnight::EndBlocking() {
    Enemy::EndBlocking();
    Reactions::ReturnToIdle(*this, idleCondition);
}

void AngryBlackKnight::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(damagedCondition);
}

void AngryBlackKnight::Stun() {
    Enemy::Stun();
    Reactions::Reel(*this, damagedCondition, stunnedCondition);
    StepBack();
}

void AngryBlackKnight::KnockOut() {
    Enemy::KnockOut();
    StepBack();
    Animate(knockoutCondition);
}

float AngryBlackKnight::getHealthTotal() const { return fourthLevel ? kLessonHealth : HealthTotalOfVariant(); }

float AngryBlackKnight::GetBlockedDamageMultiplier(bool projectile) const {
    if (integrityState == SHIELD_MISSING) return projectile ? 0.8f : 0.65f;
    return projectile ? 0.6f : 0.4f;
}

}  // namespace kv
