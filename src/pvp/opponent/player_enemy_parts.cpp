#include "pvp/opponent/player_enemy_parts.h"

#include "platform/base/time.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_renderer.h"
#include "presentation/sound_player.h"
#include "presentation/tween_shorthand.h"

namespace kv {

KV_COMPONENT(PlayerEnemyBackModule);
KV_COMPONENT(PlayerEnemyShield);

void PlayerEnemyShield::Init() {
    tweenAlpha.Set(timeShow,
                   [this](float share) { meshRenderer->SharedMaterial()->color.a = alphaFrom + alphaDiff * share; });
    tweenAlpha.onComplete = [this] {
        if (!showing) meshRenderer->SetEnabled(false);
    };

    partsParent = object->Child(0);
    shards.Init(partsParent);
    Disable();
}

void PlayerEnemyShield::Enable() {
    object->SetActive(true);
    partsParent->SetActive(false);
}

void PlayerEnemyShield::Disable() {
    object->SetActive(false);
    meshRenderer->SetEnabled(false);
    tweenAlpha.Break();
}

void PlayerEnemyShield::Fade(float from, float to, float seconds, Easing easing) {
    alphaFrom = from;
    alphaDiff = to - from;
    tweenAlpha.easing = easing;
    Run(tweenAlpha, Tween::Direction::FORWARD, seconds);
}

void PlayerEnemyShield::Show() {
    showing = true;
    meshRenderer->SetEnabled(true);
    Fade(0.f, alphaShown, timeShow);
}

void PlayerEnemyShield::Hide() {
    showing = false;
    Fade(meshRenderer->SharedMaterial()->color.a, 0.f, timeShow);
}

void PlayerEnemyShield::OnBlocked() {
    showing = true;
    Fade(alphaShown, 1.f, timeFlash, Easing::Curve(curveOnHit));
}

void PlayerEnemyShield::UpdateColor(float percent) {
    Color& color = meshRenderer->SharedMaterial()->color;
    color = energyGradient.Evaluate(percent).WithAlpha(color.a);
}

void PlayerEnemyShield::Break() {
    meshRenderer->SetEnabled(false);
    shards.Burst();
    SoundPlayer::inst->PlayEnergyShieldBroken(/*enemy=*/true);
}

void PlayerEnemyShield::OnFrame() {
    if (slideTexture) meshRenderer->SharedMaterial()->offset.x += textureSlideOffsetSpeed * Time::DeltaTime();
}

}  // namespace kv
