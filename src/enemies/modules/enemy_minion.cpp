#include "enemies/modules/enemy_minion.h"

namespace kv {

void EnemyMinion::Init(int ID) {
    minionID = ID;
    enemyModuleTrigger->Init(this, ignoredBySpashDamage);
}

void EnemyMinion::Prepare(float enemyHealth, float enemyDamage, float multiplier) {
    destroyed = isPlayerDie = false;
    maxHealth = percentHp * enemyHealth / 100.f;
    SetHealth(maxHealth);
    damage = percentDMG * enemyDamage / 100.f;
    damageMultiplier = multiplier;
    Disable();
    object->SetLocalPosition({});
    SetEmissionColor(emissionColorStd);
}

// On the run, because the minion is still hidden.
void EnemyMinion::Arrive(float delay) { StartForRun(ArriveAfter(delay)); }

Sequence EnemyMinion::ArriveAfter(float delay) {
    co_await Seconds(delay);
    object->SetActive(true);
    enemyModuleTrigger->Enable();
    ShowUp();
}

bool EnemyMinion::DealDamge(float amount) {
    if (amount <= 0.f || destroyed) return false;
    destroyed = health() - amount < 0.f;
    SetHealth(Max(health() - amount, 0.f));
    UpdateOutlineColor();
    if (destroyed) Disable();
    return destroyed;
}

void EnemyMinion::PlayerDefeated() { isPlayerDie = true; }

void EnemyMinion::PlayerRevive() { isPlayerDie = false; }

void EnemyMinion::OnPlayerLostLevel() {
    if (!destroyed && object->IsActive()) StartSequence(LeaveAfter(2.5f));
}

Sequence EnemyMinion::LeaveAfter(float delay) {
    co_await Seconds(delay);
    Disable();
}

void EnemyMinion::Disable() {
    SetTriggersEnabled(false);
    UnHighlight();
    object->SetActive(false);
}

void EnemyMinion::Highlight(float) {
    if (destroyed) return;
    highlighted = true;
    UpdateOutlineColor();
    SetOutlineWidth(kOutlineWidth);
}

void EnemyMinion::UnHighlight() {
    highlighted = false;
    SetOutlineWidth(0.f);
}

}  // namespace kv
