#pragma once

#include <optional>

#include "presentation/tween.h"

namespace kv {

class Enemy;

// Carries an enemy's whole body: a lunge, a dodge, a recoil. A new move replaces the running one and
// starts where the body is. An easing that ends at 0 comes back; one that ends at 1 stays. What a
// move does not change, it leaves alone. The enemy does not act meanwhile.
class BodyMove {
public:
    using Turn = std::optional<Vector3>;  // the local angles to turn to, the shorter way
    static constexpr Vector3 kUpright{};
    static constexpr float kDodgeTime = 1.f;

    void Init(Enemy& enemy, Object* carried = nullptr);  // default: the enemy's own object

    // The moves that most types share, from the scene fields below. They set the body upright.
    void Arrive(float time = 1.f);   // from posArrive to posStd
    void Dodge();                    // by posDodge, from wherever it is
    void Sidestep(bool right);       // with a whoosh to posDodge, or to its mirror image on the right; no turn
    bool SlipFromAim();              // a sidestep away from where the player looks; true if to the right
    void Recoil(float time = 0.4f);  // back to posStd
    void Fall(float time = 1.f);     // to posKnockout

    // A type's own moves.
    void To(Vector3 position, float time, Easing easing, Turn turn = {});
    void By(Vector3 offset, float time, Easing easing, Turn turn = {});
    void Between(Vector3 from, Vector3 to, float time, Easing easing);  // it starts there at once, upright

    ValueCallback alongside;  // gets the eased progress too, for whatever moves with the body

    // scene: the type's Describe calls this one, so that these stand among its own fields
    Vector3 posStd, posArrive, posDodge, posKnockout;
    Easing curveArrive, curveKnockout;              // end at 1
    Easing curveDamaged = Easing::InOutQuad::inst;  // the recoil's; ends at 1
    Easing curveDodge;                              // out and back

    void Describe(Fields& fields);

private:
    void Step(float progress);

    Object* body = nullptr;
    Vector3 posFrom, posDiff, rotFrom, rotDiff;
    TweenValue tween;
};

}  // namespace kv
