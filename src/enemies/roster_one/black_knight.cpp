#include "enemies/roster_one/black_knight.h"

#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

using enum AngryBlackKnight::BlackKnightIntegrityState;

constexpr int kShield = 0, kAxe = 5;
constexpr int kEasyLevel = 4;
constexpr float kEasyHealth = 0.8f;
constexpr auto kEasyBreakGap = Strikes::BreakGap::Always(0.85f);
constexpr float kBareHandedShare = 0.7f;
constexpr float kLightMoveTime = 2.65f, kHardMoveTime = 3.35f, kStepBackTime = 0.5f;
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
    fourthLevel = PlayerPrefsController::level == kEasyLevel;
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
    move.Arrive(landingTime);
}

void AngryBlackKnight::Tease() {
    Animate(teasingCondition);
    BangShieldTwiceAfter(0.5f);
}

void AngryBlackKnight::BangShieldTwiceAfter(float seconds) {
    Reactions::KnockFistsAfter(*this, seconds);
    Reactions::KnockFistsAfter(*this, seconds + kTimeBetweenBangs);
}

void AngryBlackKnight::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryBlackKnight::Attack() {
    Enemy::Attack();
    DamageType type = Strikes::RollType(allowWeapon(), {.simple = 0.5f, .hard = 0.7f});
    if (fourthLevel && !std::exchange(firstHardAttackFired, true)) type = DamageType::HARD;
    Strike(CorrectDamageType(type, allowWeapon()));
}

void AngryBlackKnight::Strike(DamageType damageType) {
    const Strikes::BreakGap gap = fourthLevel ? kEasyBreakGap : Strikes::BreakGap{};
    if (damageType == DamageType::HARD) {
        StepIn(kHardMoveTime, curveAxeHard, weaponAxeRotSafe);
        Strikes::Start(*this, {damageType, axeHardCondition, axeHardAttackTime, gap});
    } else {
        StepIn(kLightMoveTime, curveAxeLight, {});
        Strikes::Start(*this, {DamageType::SIMPLE, axeLightCondition, axeLightAttackTime, gap});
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

void AngryBlackKnight::StepIn(float time, Easing curve, Vector3 axeAngles) {
    TurnAxeTo(axeAngles);
    move.Between(move.posStd, move.posStd + posAxeLight, time, curve);
}

void AngryBlackKnight::StepBack() {
    TurnAxeTo(weaponAxeRotSafe);
    move.Recoil(kStepBackTime);
}

void AngryBlackKnight::TurnAxeTo(Vector3 angles) {
    weaponAxeRotFrom = axeParentTansform->LocalEuler();
    weaponAxeRotDiff = FoldAngles(angles - weaponAxeRotFrom);
}

bool AngryBlackKnight::StartBlocking() { return !fourthLevel && Reactions::RaiseGuard(*this, blockCondition); }

void AngryBlackKnight::EndBlocking() { Reactions::LowerGuard(*this, idleCondition); }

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

float AngryBlackKnight::getHealthTotal() const { return fourthLevel ? kEasyHealth : HealthTotalOfVariant(); }

float AngryBlackKnight::GetBlockedDamageMultiplier(bool projectile) const {
    if (integrityState == SHIELD_MISSING) return projectile ? 0.8f : 0.65f;
    return projectile ? 0.6f : 0.4f;
}

}  // namespace kv
