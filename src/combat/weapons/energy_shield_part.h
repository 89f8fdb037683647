#pragma once

#include "platform/scene/component.h"

namespace kv {

class Collider;
class MeshRenderer;
class RigidBody;

// A shard of a broken energy shield. Its mesh lies off its origin, and that is the way it flies.
class EnergyShieldPart : public Component {
public:
    void Init() { Disable(); }
    void Toss();
    void SetScale(float scale) { object->SetLocalScale(scale); }
    void Disable() { SetLoose(false); }

    void OnLoaded(Reader& reader) override;

private:
    void SetLoose(bool loose);

    MeshRenderer* meshRenderer = nullptr;
    RigidBody* rigidbody = nullptr;
    Collider* meshCollider = nullptr;
};

}  // namespace kv
