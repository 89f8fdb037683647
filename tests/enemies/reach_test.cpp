#include <map>

#include "enemies/duel.h"
#include "enemies/herd/small_enemies_herd.h"
#include "enemies/herd/small_enemies_structure.h"
#include "enemies/minions/enemy_minion.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"
#include "presentation/main_camera.h"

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

bool FitsTheNarrowestScreen(Vector3 creature) {
    constexpr float kHalfWidth = 0.35f;
    return std::abs(creature.x) + kHalfWidth < creature.z * std::tan(MainCamera::inst->fovStd * 0.5f * kDegToRad);
}

TEST(EnemyBodies, MinionsStayOnTheScreenAndNeitherHideNorAreHidden) {
    Duel duel;
    for (const Enemy* enemy : duel.director().enemies) {
        if (enemy->enemyMinions.empty()) continue;
        duel.Face(enemy->id, {.isMinion = true});
        duel.StepSeconds(2.5f);
        for (std::size_t spot = 0; spot < 3; ++spot) {
            SCOPED_TRACE(enemy->enemyName + ", spot " + std::to_string(spot));
            for (const EnemyMinion* minion : enemy->enemyMinions) {
                if (spot < minion->posTargets.size()) minion->object->SetPosition(minion->posTargets[spot]->Position());
                EXPECT_TRUE(FitsTheNarrowestScreen(minion->object->Position()));
            }
            auto areas = AreasInSight();
            for (const EnemyMinion* minion : enemy->enemyMinions) EXPECT_GT(areas[minion], 0.25f) << minion->minionID;
            for (const EnemyModule* part : enemy->bodyParts) EXPECT_GT(areas[part], 0.15f) << part->object->Name();
        }
    }
}

TEST(EnemyBodies, EverySeatOfAHerdIsOnTheScreen) {
    Duel duel;
    for (const Enemy* enemy : duel.director().enemies) {
        const auto* herd = dynamic_cast<const SmallEnemiesHerd*>(enemy);
        if (herd == nullptr) continue;
        for (SmallEnemiesStructure* structure : herd->structures) {
            structure->Prepare(true);
            for (const SmallEnemySeat* seat : structure->seats) {
                EXPECT_TRUE(FitsTheNarrowestScreen(seat->object->Position()))
                    << structure->object->Name() << ": " << seat->object->Name();
            }
        }
    }
}

}  // namespace
}  // namespace kv
