#include "enemies/common/moving_enemy.h"

#include "presentation/sound_player.h"

namespace kv {

void MovingEnemy::Describe(Fields& fields) {
    Enemy::Describe(fields);
    move.Describe(fields);
    KV_FIELDS(dmgClip);
}

void MovingEnemy::Init() {
    RosterEnemy::Init();
    move.Init(*this);
    if (thud != Thud::BY_DATA) playKnockOutEffectsEffects = thud == Thud::ALWAYS;
}

bool MovingEnemy::Hop(int trigger) {
    Animate(trigger);
    move.Dodge();
    SoundPlayer::inst->PlayWzhooh(0.9f, 1.1f);
    return true;
}

}  // namespace kv
