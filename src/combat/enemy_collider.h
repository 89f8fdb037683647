#pragma once

#include <vector>

#include "platform/scene/component.h"

// The marks that the aim finds on an enemy's colliders, and the two faces that their owners show it.
namespace kv {

class Collider;

inline constexpr int kDebrisLayer = 2;  // what has broken off lies here, and the aim passes through it

// A body module, a minion or a herd member, as the aim sees it.
class AimedModule {
public:
    virtual void Highlight(float damagePercent) = 0;  // its share of the next hit, 0..1

protected:
    ~AimedModule() = default;
};

// A component that is a minion. The aim looks for it on a collider's object and above.
class AimedMinion {
public:
    virtual int MinionID() const = 0;

protected:
    ~AimedMinion() = default;
};

// Stands beside every collider that belongs to the enemy: an aim ray that meets it hits.
class EnemyCollider : public Component {
public:
    virtual bool raycasted() const { return true; }
};

// The colliders through which the aim finds one module.
class EnemyModuleTrigger : public EnemyCollider {
public:
    void Init(AimedModule* module, bool ignoredBySplash);  // leaves the colliders off
    void Enable();
    void Disable();

    void Highlight(float damagePercent);
    Vector3 GetCenterPos() const;  // a splash measures its distance to this point

    AimedModule* relatedModule = nullptr;
    bool ignoredBySplashDamage = false;

    // scene
    std::vector<Collider*> colliders;  // none listed: all on this object
    void Describe(Fields& fields);

    void OnLoaded(Reader& reader) override;
};

// Its class tells the aim that the ray met a minion, which spares the enemy behind it.
class MinionColliderTrigger : public EnemyModuleTrigger {};

// The trigger of a herd member. No splash ignores it.
class SmallEnemyCollider : public EnemyModuleTrigger {
public:
    void Init(AimedModule* smallEnemy) { EnemyModuleTrigger::Init(smallEnemy, false); }
};

}  // namespace kv
