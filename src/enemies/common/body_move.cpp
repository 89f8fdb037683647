#include "enemies/common/body_move.h"

#include "combat/observable_parent.h"
#include "enemies/enemy.h"
#include "presentation/sound_player.h"

namespace kv {

void BodyMove::Describe(Fields& fields) {
    KV_FIELDS(posStd, posArrive, posDodge, posKnockout, curveArrive, curveKnockout, curveDamaged, curveDodge);
}

void BodyMove::Init(Enemy& enemy, Object* carried) {
    body = carried != nullptr ? carried : enemy.object;
    tween.Set(1.f, [this](float progress) { Step(progress); });
    enemy.tweenTranslate = &tween;
}

void BodyMove::Arrive(float time) { Between(posArrive, posStd, time, curveArrive); }
void BodyMove::Recoil(float time) { To(posStd, time, curveDamaged, kUpright); }
void BodyMove::Fall(float time) { To(posKnockout, time, curveKnockout, kUpright); }
void BodyMove::Dodge() { By(posDodge, kDodgeTime, curveDodge, kUpright); }

void BodyMove::Sidestep(bool right) {
    To(posDodge.WithX(right ? -posDodge.x : posDodge.x), kDodgeTime, curveDodge);
    SoundPlayer::inst->PlayWzhooh(0.9f);
}

bool BodyMove::SlipFromAim() {
    const bool right = ObservableParent::inst->isFacedToLeft();
    Sidestep(right);
    return right;
}

void BodyMove::To(Vector3 position, float time, Easing easing, Turn turn) {
    By(position - body->LocalPosition(), time, easing, turn);
}

void BodyMove::By(Vector3 offset, float time, Easing easing, Turn turn) {
    posFrom = body->LocalPosition();
    posDiff = offset;
    rotFrom = body->LocalEuler();
    rotDiff = turn ? FoldAngles(*turn - rotFrom) : Vector3{};
    tween.SetTime(time);
    tween.easing = easing;
    tween.Start();
}

void BodyMove::Between(Vector3 from, Vector3 to, float time, Easing easing) {
    body->SetLocalPosition(from);
    body->SetLocalEuler(kUpright);
    To(to, time, easing);
}

void BodyMove::Step(float progress) {
    if (!posDiff.IsZero()) body->SetLocalPosition(posFrom + posDiff * progress);
    if (!rotDiff.IsZero()) body->SetLocalEuler(rotFrom + rotDiff * progress);
    alongside(progress);
}

}  // namespace kv
