#pragma once

#include "platform/scene/component.h"

namespace kv {

// A lamp that brightens the lit meshes around it. Only the strongest one in the scene shines.
//
//     "Light": { "color": "gold", "intensity": 1.5, "range": 6 }
class Light : public Component {
public:
    Color color;
    float intensity = 1.f;
    float range = 8.f;

    void Describe(auto& fields) { KV_FIELDS(color, intensity, range); }
};

}  // namespace kv
