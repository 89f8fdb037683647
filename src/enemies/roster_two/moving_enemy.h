#pragma once

#include "enemies/common/body_move.h"
#include "enemies/common/roster_enemy.h"

namespace kv {

// What the enemies share whose whole body lunges, dodges and recoils by a BodyMove.
class MovingEnemy : public RosterEnemy {
public:
    void Init() override;

    // scene
    BodyMove move;
    const AudioClip* dmgClip = nullptr;

    void Describe(auto& fields) {
        Enemy::Describe(fields);
        move.Describe(fields);
        KV_FIELDS(dmgClip);
    }

protected:
    explicit MovingEnemy(bool shakesGround) : fallShakesGround(shakesGround) {}
    Sequence KnockOutCoroutine() override;

private:
    bool fallShakesGround;  // whatever its data says
};

}  // namespace kv
