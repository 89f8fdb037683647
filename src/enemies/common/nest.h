#pragma once

#include "platform/scene/component.h"

namespace kv {

class ParticleSystem;

// The heap of earth that a burrowing enemy rises from. It stays on the ground below the enemy, and
// turns and throws dirt when it is dragged along. Scene fields of the type that has one.
class Nest {
public:
    void Init(const Object* ofEnemy);  // it leaves the enemy's object, so as to be seen before the arrival
    void Show();                       // Prepare
    void Hide();                       // Disable
    bool Follow();                     // OnFrame; true when it throws dirt

    // scene: the type's Describe calls this one
    Object* nestTransform = nullptr;
    ParticleSystem* dirtParticles = nullptr;
    void Describe(Fields& fields);

private:
    const Object* dweller = nullptr;
    bool activeOnScene = false;
    float lastTimeShakedOnMove = 0.f;  // real time
};

}  // namespace kv
