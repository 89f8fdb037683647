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

    void Describe(Fields& fields);

protected:
    enum class Thud { ALWAYS, NEVER, BY_DATA };  // whether its fall shakes the ground

    explicit MovingEnemy(Thud ofFall) : thud(ofFall) {}
    bool Hop(int trigger);  // all of a StartBlocking that jumps aside and back

private:
    Thud thud;
};

}  // namespace kv
