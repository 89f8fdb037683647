#include "enemies/roster_one/robot1.h"

#include "combat/observable_parent.h"
#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

constexpr int kLeftArm = 0, kRightArm = 1;
constexpr int kEasyLevel = 1, kFirstLevelOfHardBlows = 3;
constexpr float kEasyHealth = 0.3f;
constexpr auto kEasyBreakGap = Strikes::BreakGap::Always(0.85f);

}  // namespace

KV_COMPONENT(AngryRobot1);

void AngryRobot1::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, idleCondition, punchCondition, punchHardCondition, stunnedCondition, teasingCondition,
                  blockCondition, blockedCondition, punchedLeftCondition, punchedRightCondition, knockoutCondition,
                  punchHeadCondition, fireCondition);
    contract.Parts(5);
    contract.Attack(punchCondition, punchSimpleAttackTime);
    contract.Attack(punchHeadCondition, punchSimpleAttackTime);
    contract.Attack(punchHardCondition, punchHardAttackTime);
    contract.Attack(fireCondition, fireAttackTime);
}

void AngryRobot1::Init() {
    Enemy::Init();
    BodyParts::Init(*this, {{kLeftArm, [this] { OnLeftArmTossed(); }}, {kRightArm, [this] { OnRightArmTossed(); }}});
    intake = {.blockedCondition = blockedCondition,
              .hitSound = {dmgClip, 0.7f},
              .projectileVolume = 0.4f,
              .knockOutSound = {dmgClip, 0.7f, 2, 0.8f}};
    Disable();
}

void AngryRobot1::Prepare(const FightSetup& setup) {
    firstLevel = PlayerPrefsController::level == kEasyLevel;
    Enemy::Prepare(setup);
    if (firstLevel) health = getHealthTotal();
    BodyParts::Prepare(*this, setup);
    integrityState.Reset();
}

void AngryRobot1::Arrive() {
    Enemy::Arrive();
    Reactions::KnockFistsAfter(*this, 2.1666667f);
}

void AngryRobot1::Tease() {
    Animate(teasingCondition);
    Reactions::KnockFistsAfter(*this, 0.5f);
}

void AngryRobot1::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryRobot1::Attack() {
    Enemy::Attack();
    const DamageType type = Strikes::Choose(*this, allowWeapon());
    const bool tooEarly = type == DamageType::HARD && PlayerPrefsController::level < kFirstLevelOfHardBlows;
    Strike(tooEarly ? DamageType::SIMPLE : type);
}

void AngryRobot1::Strike(DamageType damageType) {
    const Strikes::BreakGap gap = firstLevel ? kEasyBreakGap : Strikes::BreakGap{};
    if (damageType == DamageType::PROJECTILE && integrityState.hasRight) {
        Strikes::Start(*this, {damageType, fireCondition, fireAttackTime, gap});
    } else if (damageType == DamageType::HARD && integrityState == Robot1IntegrityState::FULL) {
        Strikes::Start(*this, {damageType, punchHardCondition, punchHardAttackTime, gap});
    } else {
        const int jabOrButt = integrityState.hasLeft ? punchCondition : punchHeadCondition;
        Strikes::Start(*this, {DamageType::SIMPLE, jabOrButt, punchSimpleAttackTime, gap});
    }
}

void AngryRobot1::StrikeItself() {
    if (!Strikes::End(*this)) return;
    if (damageTypeToStrike == DamageType::SIMPLE)
        Strikes::Hit(*this, altered ? 0.25f : 0.24f, firstLevel ? 2.25f : 1.5f);
    else if (damageTypeToStrike == DamageType::HARD)
        Strikes::Hit(*this, altered ? 0.52f : 0.5f, 2.1f);
    else
        Strikes::Fire(*this, allowWeapon(), 1.86f);
}

bool AngryRobot1::StartBlocking() {
    return !firstLevel && integrityState.Count() > 0 && Reactions::RaiseGuard(*this, blockCondition);
}

void AngryRobot1::EndBlocking() { Reactions::LowerGuard(*this, idleCondition); }

void AngryRobot1::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(ObservableParent::inst->isFacedToLeft() ? punchedLeftCondition : punchedRightCondition);
}

void AngryRobot1::Stun() {
    Enemy::Stun();
    Animate(stunnedCondition);
}

void AngryRobot1::KnockOut() {
    Enemy::KnockOut();
    Animate(knockoutCondition);
}

float AngryRobot1::getHealthTotal() const { return firstLevel ? kEasyHealth : HealthTotalOfVariant(); }

float AngryRobot1::GetBlockedDamageMultiplier(bool projectile) const {
    if (integrityState == Robot1IntegrityState::FULL) return projectile ? 0.75f : 0.5f;
    return projectile ? 0.9f : 0.75f;
}

}  // namespace kv
