#include "pvp/opponent/melee_weapons.h"

#include "platform/graphics/mesh_renderer.h"
#include "platform/graphics/particle_system.h"
#include "platform/graphics/trail_renderer.h"
#include "presentation/sound_player.h"
#include "pvp/opponent/player_enemy.h"

namespace kv {
namespace {

constexpr float kTrailTime = 1.3333f, kTauntTrailTime = 2.f;
constexpr std::array kTauntSwings{0.33f, 0.66f, 0.99f};

void PlayPlainSwing() { SoundPlayer::inst->PlaySoundFX(SoundPlayer::inst->swingSound); }

}  // namespace

KV_COMPONENT(EnemyPlayerFistWeapon);
KV_COMPONENT(EnemyWeapon_Axe);
KV_COMPONENT(EnemyWeapon_Sword0);
KV_COMPONENT(EnemyWeapon_BigSword);
KV_COMPONENT(EnemyWeapon_SpikesGauntlet);

void EnemyPlayerFistWeapon::Fire() {
    EnemyWeaponAbstract::Fire();
    enemy->After(meleeStrikeDelay, [this] { InflictDamageToPlayer(); });
    PlaySwing();
}

void EnemyPlayerFistWeapon::PlaySwing() const { PlayPlainSwing(); }

void EnemyWeapon_Axe::Describe(Fields& fields) {
    EnemyWeaponAbstract::Describe(fields);
    KV_FIELDS(trailRenderers);
}

void EnemyWeapon_Axe::Enable(bool handRight) {
    EnemyWeaponAbstract::Enable(handRight);
    ShowTrails(false);
}

void EnemyWeapon_Axe::Disable() {
    EnemyWeaponAbstract::Disable();
    ShowTrails(false);
}

void EnemyWeapon_Axe::Fire() {
    EnemyPlayerFistWeapon::Fire();
    ShowTrailsFor(kTrailTime);
}

void EnemyWeapon_Axe::ShowTrails(bool shown) const {
    for (TrailRenderer* trail : trailRenderers) trail->SetEnabled(shown);
}

void EnemyWeapon_Axe::ShowTrailsFor(float seconds) {
    ShowTrails(true);
    enemy->After(seconds, [this] { ShowTrails(false); });
}

void EnemyWeapon_Sword0::Describe(Fields& fields) {
    EnemyWeapon_Axe::Describe(fields);
    KV_OPTIONAL(sparksFX);
}

void EnemyWeapon_Sword0::PlaySwing() const {
    if (sparksFX != nullptr) sparksFX->Play();
    SoundPlayer::inst->PlaySoundFX(SoundPlayer::inst->bladeWaveSound, 3.3f, /*sourceID=*/1, /*pitch=*/1.5f);
}

void EnemyWeapon_BigSword::OnTease(bool& dontDoDefaultTeaseSound) {
    dontDoDefaultTeaseSound = true;
    ShowTrailsFor(kTauntTrailTime);
    for (const float at : kTauntSwings) enemy->After(at, PlayPlainSwing);
}

void EnemyWeapon_SpikesGauntlet::Enable(bool handRight) {
    EnemyWeaponAbstract::Enable(handRight);
    SetWorn(true);
}

void EnemyWeapon_SpikesGauntlet::Disable() {
    EnemyWeaponAbstract::Disable();
    SetWorn(false);
}

void EnemyWeapon_SpikesGauntlet::SetWorn(bool worn) const {
    for (MeshRenderer* mesh : smrsR) mesh->SetEnabled(worn && armedToHandRight);
    for (MeshRenderer* mesh : smrsL) mesh->SetEnabled(worn && !armedToHandRight);
    PlayerEnemy& robot = *PlayerEnemy::inst;
    robot.SetHandVisible(armedToHandRight, !worn);
    robot.SetArmLowerVisible(armedToHandRight, !worn);
    robot.OverrideHandScale(armedToHandRight, worn, manualHandScale);
}

}  // namespace kv
