#include "enemies/roster_two/moving_enemy.h"

#include "presentation/main_camera.h"

namespace kv {

void MovingEnemy::Init() {
    RosterEnemy::Init();
    move.Init(*this);
}

Sequence MovingEnemy::KnockOutCoroutine() {
    co_await Seconds(knockOutTime);
    if (fallShakesGround) MainCamera::inst->EnableShaking(0.2f);
}

}  // namespace kv
