#pragma once

#include "enemies/common/sound_cue.h"
#include "enemies/enemy_types.h"

namespace kv {

class Enemy;

// The small things that many types do alike.
namespace Reactions {

// Arriving and teasing.
Sequence SwoopIn(Enemy& enemy, SoundCue whoosh = {});  // the ArriveCoroutine of a flyer; no clip: the common whoosh
void KnockFistsAfter(Enemy& enemy, float seconds);

// StartBlocking, which answers with this, and EndBlocking of a type that guards.
bool RaiseGuard(Enemy& enemy, int block);
void LowerGuard(Enemy& enemy, int idle);  // back to idle, unless it is down or striking

void Reel(Enemy& enemy, int damaged, AnimatorFlag stunned);  // Stun: it comes round a second before the stun ends
void ShowStars(Enemy& enemy);                                // KnockOut

}  // namespace Reactions
}  // namespace kv
