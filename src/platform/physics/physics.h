#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/base/math.h"
#include "platform/base/per_run.h"

namespace kv {

class Collider;

// Questions about the colliders as they stand at this moment.
namespace Physics {

inline PerRun<Vector3> gravity{{0.f, -9.81f, 0.f}};

inline constexpr std::uint32_t kAllLayers = ~0u;  // one bit for each Object::layer

struct RayHit {
    Collider* collider;
    Vector3 point, normal;
    float distance;
};

// The nearest hit. A ray does not hit a collider that it starts in.
std::optional<RayHit> Raycast(Vector3 origin, Vector3 direction, float length, std::uint32_t layers = kAllLayers);

// These replace the contents of `found`, in the order in which the colliders were loaded. Keep the
// vector from call to call, and nothing is allocated.
void OverlapSphere(Vector3 center, float radius, std::vector<Collider*>& found);
// All that the box touches on its way, the start included.
void BoxCast(Vector3 center, Vector3 halfExtents, const Quaternion& orientation, Vector3 direction, float length,
             std::vector<Collider*>& found);

void Step(float seconds);  // for the engine: moves the loose bodies

}  // namespace Physics
}  // namespace kv
