#include <map>

#include "enemies/duel.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"

namespace kv {
namespace {

// How much of each part the player's eye sees, as an area at the enemy's distance.
std::map<const AimedModule*, float> AreasInSight() {
    constexpr Vector3 kEye{0.f, 3.5f, 0.f};
    constexpr float kStep = 0.05f;
    std::map<const AimedModule*, float> areas;
    for (float x = -1.7f; x < 1.7f; x += kStep) {
        for (float y = 0.f; y < 6.f; y += kStep) {
            const auto hit = Physics::Raycast(kEye, (Vector3{x, y, 7.5f} - kEye).Normalized(), 20.f);
            const auto* trigger = hit ? hit->collider->object->Get<EnemyModuleTrigger>() : nullptr;
            if (trigger != nullptr) areas[trigger->relatedModule] += kStep * kStep;
        }
    }
    return areas;
}

TEST(EnemyBodies, NoPartHidesBehindAnotherCollider) {
    Duel duel;
    for (const int id : {0, 1, 2, 3, 4, 5, 6, 7}) {
        const Enemy& enemy = duel.Face(id);
        duel.StepSeconds(3.f);
        auto areas = AreasInSight();
        for (const EnemyModule* part : enemy.bodyParts) {
            EXPECT_GT(areas[part], 0.2f) << enemy.enemyName << ": " << part->object->Name();
        }
    }
}

}  // namespace
}  // namespace kv
