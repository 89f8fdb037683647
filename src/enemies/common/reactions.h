#pragma once

#include "enemies/common/sound_cue.h"
#include "enemies/enemy_types.h"

namespace kv {

class Enemy;

// The small things that many types do alike, after the base's own step.
namespace Reactions {

void ShowStars(Enemy& enemy);                                // KnockOut
void Reel(Enemy& enemy, int damaged, AnimatorFlag stunned);  // Stun: it comes round a second before the stun ends
void ReturnToIdle(Enemy& enemy, int idle);                   // EndBlocking: unless it is down or striking
Sequence SwoopIn(Enemy& enemy, SoundCue whoosh = {});  // the ArriveCoroutine of a flyer; no clip: the common whoosh

}  // namespace Reactions
}  // namespace kv
