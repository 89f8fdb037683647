#include "combat/weapons/gun_hand.h"

#include "combat/player_controller.h"
#include "combat/player_robot.h"

namespace kv {
namespace {

constexpr float kScaleTime = 0.5f;

PlayerRobot& Robot() { return *PlayerController::inst->playerRobot; }

}  // namespace

GunHand::GunHand() {
    tweenHandMinimize.Set(
        kScaleTime, [this](float share) { Step(share); }, Easing::InOutQuad::inst);
    tweenHandMinimize.lateUpdate = true;
    tweenHandMinimize.onComplete = [this] {
        if (!handMinimizing) Release(right);
    };
}

void GunHand::Describe(Fields& fields) { KV_FIELDS(forearmMinimizedBoneScale); }

void GunHand::MinimizeHand(bool handRight) {
    handMinimizing = true;
    ScaleTowards(handRight, {}, forearmMinimizedBoneScale);
}

void GunHand::MaximizeHand(bool handRight) {
    handMinimizing = false;
    ScaleTowards(handRight, Vector3::One(), Vector3::One());
}

void GunHand::HoldMinimized(bool handRight) const {
    Robot().OverrideForearmScale(handRight, /*overrideScale=*/true, forearmMinimizedBoneScale);
    Robot().OverrideHandScale(handRight, /*overrideScale=*/true, {});
}

void GunHand::Release(bool handRight) {
    Robot().OverrideForearmScale(handRight, /*overrideScale=*/false);
    Robot().OverrideHandScale(handRight, /*overrideScale=*/false);
}

void GunHand::ScaleTowards(bool handRight, Vector3 hand, Vector3 forearm) {
    right = handRight;
    handBoneScaleFrom = Robot().GetHandBoneScale(right);
    handBoneScaleDiff = hand - handBoneScaleFrom;
    forearmBoneScaleFrom = Robot().GetForearmBoneScale(right);
    forearmBoneScaleDiff = forearm - forearmBoneScaleFrom;
    tweenHandMinimize.Start();
}

void GunHand::Step(float share) const {
    Robot().OverrideForearmScale(right, /*overrideScale=*/true, forearmBoneScaleFrom + forearmBoneScaleDiff * share);
    Robot().OverrideHandScale(right, /*overrideScale=*/true, handBoneScaleFrom + handBoneScaleDiff * share);
}

}  // namespace kv
