#pragma once

#include <array>
#include <optional>

#include "platform/base/math.h"

namespace kv {

// One form for every shape that the queries meet: all points center ± each arm, grown by a radius.
// A sphere has no arm, a capsule one, a box three, and a box on its way a fourth along that way.
struct Solid {
    struct Hit {
        float share;  // of the ray
        Vector3 normal;
    };

    // How far it extends from its center in this direction.
    float ReachAlong(Vector3 unit) const {
        float reach = radius;
        for (const Vector3& arm : arms) reach += std::abs(Dot(arm, unit));
        return reach;
    }

    bool Touches(const Solid& other) const;
    std::optional<Hit> HitBy(Vector3 from, Vector3 to) const;  // of a sphere, a capsule or a box

    Vector3 center;
    std::array<Vector3, 4> arms{};
    float radius = 0.f;
};

}  // namespace kv
