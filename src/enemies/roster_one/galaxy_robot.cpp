#include "enemies/roster_one/galaxy_robot.h"

#include "enemies/common/toolbox.h"
#include "presentation/main_camera.h"

namespace kv {
namespace {

constexpr int kLeftHand = 3, kRightHand = 4;
constexpr Strikes::BreakGap kBreakGap{.standard = 0.8f, .altered = 0.7f};
constexpr float kPunchMoveTime = 2.f, kPunchHardMoveTime = 2.8333f, kFireMoveTime = 2.2f;

}  // namespace

KV_COMPONENT(AngryGalaxyRobot);

void AngryGalaxyRobot::OnLoaded(Reader& reader) {
    Enemy::OnLoaded(reader);
    EnemyContract contract(*this, reader);
    KV_PARAMETERS(contract, dodgeCondition, punchCondition, punchHardCondition, fireCondition, leftHandCondition,
                  damagedCondition, knockoutCondition, teaseCondition, stunnedCondition);
    contract.Parts(6);
    contract.Attack(punchCondition, punchAttackTime);
    contract.Attack(punchHardCondition, punchHardAttackTime);
    contract.Attack(fireCondition, fireAttackTime);
}

void AngryGalaxyRobot::Init() {
    Enemy::Init();
    BodyParts::Init(*this,
                    {{kLeftHand, [this] { OnLeftHandTossed(); }}, {kRightHand, [this] { OnRightHandTossed(); }}});
    move.Init(*this, outerParentTransofrm);
    intake = {.flash = 3.f,
              .punchedTime = 0.6f,
              .breakCancelsStrike = true,
              .hitSound = {dmgClip, 0.7f},
              .projectileVolume = 0.4f,
              .knockOutSound = {dmgClip, 0.7f, 2, 0.8f},
              .onFlinch = [this] { Recoil(); },
              .onKnockOut = [this] { CutEngines(); }};
    Disable();
}

void AngryGalaxyRobot::Prepare(const FightSetup& setup) {
    Enemy::Prepare(setup);
    flamesFX->Stop();
    BodyParts::Prepare(*this, setup);
    integrityState.Reset();
}

void AngryGalaxyRobot::Arrive() {
    Enemy::Arrive();
    flamesFX->Play();
    Taunt().PlayAfter(1.f, *this);
    wobble.swaying->SetLocalEuler(BodyMove::kUpright);
    move.Arrive();
}

Sequence AngryGalaxyRobot::ArriveCoroutine() { return Reactions::SwoopIn(*this, {vzhoohClip}); }

void AngryGalaxyRobot::Tease() {
    Animate(teaseCondition);
    Taunt().PlayAfter(0.1f, *this);
}

void AngryGalaxyRobot::Disable() {
    Enemy::Disable();
    flamesFX->Stop();
    wobble.Break();
    BodyParts::Disable(*this);
}

void AngryGalaxyRobot::Attack() {
    Enemy::Attack();
    DamageType type = Strikes::Choose(*this, allowWeapon(), {.simple = 0.4f, .hard = 0.5f, .simpleUnarmed = 0.8f});
    if (type == DamageType::HARD && integrityState != GalaxyRobotIntegrityState::BOTH_HANDS)
        type = integrityState == GalaxyRobotIntegrityState::NO_HANDS ? DamageType::SIMPLE : DamageType::PROJECTILE;
    Strike(type);
}

void AngryGalaxyRobot::Strike(DamageType damageType) {
    if (damageType == DamageType::PROJECTILE) {
        ChooseHand();
        move.To(posFire, kFireMoveTime, curveFire, ForHand(rotFireLeft));
        Strikes::Start(*this, {damageType, fireCondition, fireAttackTime, kBreakGap});
        Strikes::During(*this, 1.5f, [this] { FlashMuzzle(); });
    } else if (damageType == DamageType::HARD) {
        move.To(posPunchHard, kPunchHardMoveTime, curvePunchHard);
        Strikes::Start(*this, {damageType, punchHardCondition, punchHardAttackTime, kBreakGap});
        Strikes::During(*this, 1.3833333f, SoundCue{vzhoohClip});
    } else {
        ChooseHand();
        move.To(posPunch, kPunchMoveTime, curvePunch, ForHand(rotPunchLeft));
        Strikes::Start(*this, {DamageType::SIMPLE, punchCondition, punchAttackTime, kBreakGap});
        Strikes::During(*this, 0.8333333f, SoundCue{vzhoohClip});
    }
}

void AngryGalaxyRobot::FlashMuzzle() {
    SoundCue{projectileClip, 1.1f}.Play();
    (leftHand ? projectileFX_left : projectileFX_right)->Play();
}

void AngryGalaxyRobot::ChooseHand() {
    leftHand = integrityState.ChooseLeft();
    Animate(leftHandCondition, leftHand);
}

void AngryGalaxyRobot::StrikeItself() {
    if (!Strikes::End(*this)) return;
    const Blow blow = BlowOf(damageTypeToStrike);
    Strikes::Hit(*this, blow.damage, blow.recovery);
}

AngryGalaxyRobot::Blow AngryGalaxyRobot::BlowOf(DamageType damageType) const {
    if (damageType == DamageType::SIMPLE) return {0.2f, 1.25f};
    if (damageType == DamageType::HARD) return {0.35f, 1.5f};
    return {0.39f * fireDamageMultiplier(), 1.7f};
}

float AngryGalaxyRobot::fireDamageMultiplier() const {
    if (integrityState == GalaxyRobotIntegrityState::BOTH_HANDS) return 1.f;
    return integrityState == GalaxyRobotIntegrityState::NO_HANDS ? 0.f : 0.6f;
}

bool AngryGalaxyRobot::StartBlocking() {
    Animate(dodgeCondition);
    move.Dodge();
    SoundCue{vzhoohClip, 0.9f, 1, 1.1f}.Play();
    return true;
}

void AngryGalaxyRobot::AnimatePunched() {
    Enemy::AnimatePunched();
    Animate(damagedCondition);
}

void AngryGalaxyRobot::Recoil() {
    move.Recoil();
    wobble.Break();
}

void AngryGalaxyRobot::Stun() {
    Enemy::Stun();
    Reactions::Reel(*this, damagedCondition, stunnedCondition);
    wobble.Start(stunnedTime);
    SoundCue{windUpClip}.Play();
}

void AngryGalaxyRobot::KnockOut() {
    Enemy::KnockOut();
    move.Fall();
    wobble.Break();
    Animate(knockoutCondition);
}

void AngryGalaxyRobot::CutEngines() {
    flamesFX->Stop();
    SoundCue{naydenClip, 0.7f}.Play();
}

Sequence AngryGalaxyRobot::KnockOutCoroutine() {
    co_await Seconds(knockOutTime);
    MainCamera::inst->EnableShaking(0.2f);
}

}  // namespace kv
