#pragma once

#include "enemies/modules/enemy_module.h"

namespace kv {

// A small creature that fights beside an enemy. Of a body part it has the health, the highlight and
// the outline; its set-up and damage intake are its own, and its enemy never counts it as a part.
class EnemyMinion : public EnemyModule, public AimedMinion {
public:
    // For its enemy, in the order of a fight.
    virtual void Init(int ID);
    virtual void Prepare(float enemyHealth, float enemyDamage, float multiplier);
    void Arrive(float delay);
    virtual bool DealDamge(float amount);  // true if that destroys it
    virtual void PlayerDefeated();
    virtual void PlayerRevive();
    virtual void OnPlayerLostLevel();
    void Disable() override;

    void Highlight(float share) override;
    void UnHighlight() override;
    int MinionID() const override { return minionID; }
    float getDamage() const { return damage * damageMultiplier; }

    int minionID = -1;  // its place in its enemy's list
    bool destroyed = false;

    // scene
    float percentHp = 10.f, percentDMG = 10.f;  // of its enemy's
    MinionColliderTrigger* enemyModuleTrigger = nullptr;

    void Describe(auto& fields) {
        EnemyModule::Describe(fields);
        KV_FIELDS(percentHp, percentDMG, enemyModuleTrigger);
    }

protected:
    virtual Sequence ArriveAfter(float delay);
    virtual void ShowUp() = 0;

    float damage = 0.f, damageMultiplier = 1.f;
    bool isPlayerDie = false;

private:
    using EnemyModule::Init;
    using EnemyModule::Prepare;

    Sequence LeaveAfter(float delay);
};

}  // namespace kv
