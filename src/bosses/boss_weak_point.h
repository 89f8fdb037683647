#pragma once

#include "enemies/modules/enemy_module.h"

namespace kv {

class EnemyBossAbstract;
class ParticleSystem;

// The part through which a well-aimed hit reaches a boss in full. Its health mirrors the boss's, so it
// breaks only with the boss's fall.
class BossWeakPoint : public EnemyModule {
public:
    HitMode HitHighlighted(float damage) override;
    void UnHighlight() override;
    void TossAway(bool silent) override;
    virtual void CheckBreak();

    // scene; the last two must stand beside it, for it hides when it breaks
    ParticleSystem* blinkPE = nullptr;
    ParticleSystem* damagePE = nullptr;
    ParticleSystem* destroyPE = nullptr;

    void Describe(Fields& fields);
    void OnLoaded(Reader& reader) override;

protected:
    void UpdateOutlineColor(float percent = -1.f) override;
    void LetHitThrough();  // by how well it was aimed
    void ShowCrack();      // with the outline of the boss's health

    EnemyBossAbstract* boss = nullptr;
};

}  // namespace kv
