#include "enemies/duel.h"
#include "equipment/equip_slots_controller.h"
#include "platform/graphics/renderer.h"
#include "platform/interface/canvas.h"
#include "presentation/time_scale_handler.h"
#include "support/item_ids.h"

namespace kv {
namespace {

using Places = std::vector<std::pair<const Object*, Vector3>>;

void NotePlaces(const Object& object, Places& places) {
    if (!object.IsActive() || object.Get<Canvas>() != nullptr) return;
    if (object.Get<Renderer>() != nullptr) places.emplace_back(&object, object.Position());
    for (const Object* child : object.Children()) NotePlaces(*child, places);
}

void ExpectAPauseToHoldEverything(Duel& duel) {
    TimeScaleHandler::SetTimeScale(TimeScaleHandler::ModulationCaller::GAME_PAUSE, 0.f);
    duel.Step();
    Places places;
    NotePlaces(*duel.Root(), places);
    duel.Step();
    for (const auto& [object, place] : places) EXPECT_LT(Distance(object->Position(), place), 1e-4f) << object->Name();
    TimeScaleHandler::SetTimeScale(TimeScaleHandler::ModulationCaller::GAME_PAUSE, 1.f);
}

TEST(Pause, TheShotsOfEnemiesAndMinionsStandStill) {
    Duel duel;
    for (const Enemy* enemy : duel.director().enemies) {
        SCOPED_TRACE(enemy->enemyName);
        duel.Face(enemy->id, {.customHealthMultiplier = 1, .customDamageMultiplier = 0.01f, .isMinion = true});
        duel.director().SetBehaviourAllowed(true);
        for (int pause = 0; pause < 40 && !testing::Test::HasFailure(); ++pause) {
            duel.StepSeconds(0.25f);
            ExpectAPauseToHoldEverything(duel);
        }
    }
}

TEST(Pause, ThePlayersShotsStandStill) {
    for (const int gun : {Item::kRocketLauncher, Item::kMinigun, Item::kPlasmaGun}) {
        Duel duel;
        EquipSlotsController::inst->OwnAndWear(gun);
        duel.player().GoActive();
        duel.Face();
        duel.player().PrepareAttackHandR();
        duel.player().RequestReleaseAction();
        duel.StepSeconds(duel.player().firePrepareTime + 0.05f);
        ASSERT_EQ(duel.director().getHealthPercent(), 1.f);
        ExpectAPauseToHoldEverything(duel);
        duel.StepSeconds(2.f);
        EXPECT_LT(duel.director().getHealthPercent(), 1.f);
    }
}

}  // namespace
}  // namespace kv
