#include "enemies/common/reactions.h"

#include "enemies/enemy.h"
#include "presentation/effects/orbiting_effects.h"
#include "presentation/main_camera.h"
#include "presentation/sound_player.h"

namespace kv::Reactions {
namespace {

constexpr float kComingRoundTime = 1.f;
constexpr float kWhooshBeforeLanding = 0.3f;

}  // namespace

Sequence SwoopIn(Enemy& enemy, SoundCue whoosh) {
    co_await Seconds(enemy.landingTime - kWhooshBeforeLanding);
    MainCamera::inst->EnableShaking(0.5f);
    if (whoosh.clip != nullptr)
        whoosh.Play();
    else
        SoundPlayer::inst->PlayWzhooh();
}

void KnockFistsAfter(Enemy& enemy, float seconds) {
    enemy.After(seconds, [] { SoundPlayer::inst->PlayFists(false); });
}

bool RaiseGuard(Enemy& enemy, int block) {
    enemy.blocking = true;
    enemy.Animate(block);
    return true;
}

void LowerGuard(Enemy& enemy, int idle) {
    enemy.blocking = false;
    if (!enemy.knockedOut && !enemy.attackStarted) enemy.Animate(idle);
}

void Reel(Enemy& enemy, int damaged, AnimatorFlag stunned) {
    enemy.Animate(damaged);
    enemy.Animate(stunned, true);
    enemy.After(enemy.stunnedTime - kComingRoundTime, [&enemy, stunned] { enemy.Animate(stunned, false); });
}

void ShowStars(Enemy& enemy) {
    KnockedOutEffect::inst->Play(enemy.stunnedEffectTargetTransform, enemy.stunnedEffectTargetOffset);
}

}  // namespace kv::Reactions
