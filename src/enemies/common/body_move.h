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

    void Init(Enemy& enemy, Object* carried = nullptr);  // default: the enemy's own object

    void To(Vector3 position, float time, Easing easing, Turn turn = {});
    void By(Vector3 offset, float time, Easing easing, Turn turn = {});
    void Enter(Vector3 from, Vector3 to, float time, Easing easing);  // an arrival: it starts there, upright

    ValueCallback alongside;  // gets the eased progress too, for whatever moves with the body

private:
    void Step(float progress);

    Object* body = nullptr;
    Vector3 posFrom, posDiff, rotFrom, rotDiff;
    TweenValue tween;
};

}  // namespace kv
