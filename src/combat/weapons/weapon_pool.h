#pragma once

#include "platform/scene/component.h"

namespace kv {

// Where weapons wait while nobody holds them, and where projectiles stand while they fly.
// It must not move with the robot.
class WeaponPool : public Component {
public:
    static inline Ref<WeaponPool> inst;
    static Object* transform() { return inst->object; }

    void Init() { inst = this; }
};

}  // namespace kv
