#include "enemies/roster_one/dino.h"

#include "core/player_prefs_controller.h"
#include "enemies/common/toolbox.h"

namespace kv {
namespace {

constexpr int kNoseShell = 0, kCannon = 1;
constexpr int kEasyLevel = 3, kFirstLevelOfHardBlows = 4;
constexpr float kEasyHealth = 0.45f;
constexpr float kTiringPerBite = 0.25f, kWeakestBite = 0.4f;

}  // namespace

KV_COMPONENT(AngryDino);

void AngryDino::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, idleCondition, biteCondition, tailStrikeCondition, fireCondition, stunnedCondition,
                  roarCondition, blockCondition, blockedCondition, damagedCondition, damaged1Condition,
                  knockoutCondition);
    contract.Parts(6);
    contract.Attack(biteCondition, biteAttackTime);
    contract.Attack(tailStrikeCondition, tailStrikeAttackTime);
    contract.Attack(fireCondition, fireAttackTime);
}

void AngryDino::Init() {
    Enemy::Init();
    BodyParts::Init(*this, {{kNoseShell, [this] { OnNoseShellTossed(); }}, {kCannon, [this] { OnWeaponTossed(); }}});
    intake = {.blockedCondition = blockedCondition,
              .hitSound = {dmgClip, 0.5f},
              .knockOutSound = {dmgClip, 0.5f, 2, 0.8f},
              .birdsAtKnockOut = true};
    Disable();
}

void AngryDino::Prepare(const FightSetup& setup) {
    thirdLevel = PlayerPrefsController::level == kEasyLevel;
    Enemy::Prepare(setup);
    integrityState.Reset();
    if (thirdLevel) {
        health = getHealthTotal();
        damageMultLvl3 = 1.f;
        ignoreReduceDamageOnLvl2 = true;
    }
    BodyParts::Prepare(*this, setup, allowWeapon() ? BodyParts::kNone : kCannon);
}

void AngryDino::Arrive() {
    Enemy::Arrive();
    SoundCue{roarClip}.PlayAfter(1.9f, *this);
}

void AngryDino::Tease() {
    Animate(roarCondition);
    SoundCue{roarClip}.PlayAfter(0.16666667f, *this);
}

void AngryDino::Disable() {
    Enemy::Disable();
    BodyParts::Disable(*this);
}

void AngryDino::Attack() {
    Enemy::Attack();
    const DamageType type = Strikes::Choose(*this, allowWeapon());
    const bool tooEarly = type == DamageType::HARD && PlayerPrefsController::level < kFirstLevelOfHardBlows;
    Strike(tooEarly ? DamageType::SIMPLE : type);
}

void AngryDino::Strike(DamageType damageType) {
    if (damageType == DamageType::SIMPLE) {
        Strikes::Start(*this, {damageType, biteCondition, biteAttackTime});
        Strikes::During(*this, 0.35f, SoundCue{biteClip, 1.f, 2});
    } else if (damageType == DamageType::HARD) {
        Strikes::Start(*this, {damageType, tailStrikeCondition, tailStrikeAttackTime});
        Strikes::During(*this, 1.29f, SoundCue{vzhoohClip, 1.6f, 2, 0.75f});
    } else {
        Strikes::Start(*this, {damageType, fireCondition, fireAttackTime});
    }
}

void AngryDino::StrikeItself() {
    if (!Strikes::End(*this)) return;
    if (damageTypeToStrike == DamageType::SIMPLE)
        Bite();
    else if (damageTypeToStrike == DamageType::HARD)
        Strikes::Hit(*this, 0.42f, 1.88f);
    else
        Strikes::Fire(*this, allowWeapon(), 1.86f);
}

void AngryDino::Bite() {
    constexpr float kRecovery = 1.46f;
    if (!thirdLevel) return Strikes::Hit(*this, altered ? 0.26f : 0.25f, kRecovery);

    Strikes::Hit(*this, 0.3f * damageMultLvl3, kRecovery);
    if (!std::exchange(ignoreReduceDamageOnLvl2, false))
        damageMultLvl3 = Max(damageMultLvl3 - kTiringPerBite, kWeakestBite);
}

bool AngryDino::StartBlocking() { return Reactions::RaiseGuard(*this, blockCondition); }

void AngryDino::EndBlocking() { Reactions::LowerGuard(*this, idleCondition); }

void AngryDino::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(damagedCondition);
}

void AngryDino::Stun() {
    Enemy::Stun();
    Animate(stunnedCondition);
}

void AngryDino::KnockOut() {
    Enemy::KnockOut();
    Animate(knockoutCondition);
    Reactions::ShowStars(*this);
}

float AngryDino::getHealthTotal() const { return thirdLevel ? kEasyHealth : HealthTotalOfVariant(); }

float AngryDino::GetBlockedDamageMultiplier(bool projectile) const {
    if (hasShell()) return projectile ? 0.75f : 0.5f;
    return projectile ? 0.9f : 0.75f;
}

}  // namespace kv
