#include "support/game_run.h"

#include <gtest/gtest.h>

#include "enemies/enemy_controller.h"
#include "game/game_manager.h"
#include "level_end/boosters/powerup_controller.h"
#include "level_end/boosters/powerup_popup.h"
#include "platform/interface/button.h"
#include "ui/menu/big_buttons.h"

namespace kv {

void GameRun::Start() {
    Load("game")->Find("BootScreen")->SetActive(false);
    GameManager::CanLoadGame = true;
    Step();
}

void GameRun::PressPlay() {
    ASSERT_TRUE(StepUntil([] { return ButtonPlay::inst->IsOn(); }));
    ButtonPlay::inst->button->onClick.Raise();
}

void GameRun::StartFight() {
    PressPlay();
    GoOnWithoutBooster();
}

void GameRun::GoOnWithoutBooster() {
    PowerupPopup& boosters = *PowerupController::inst->powerupPopup;
    ASSERT_TRUE(StepUntil([&boosters] { return !boosters.IsOpening(); }));
    boosters.Dismiss();
    ASSERT_TRUE(StepUntilState(GameStateType::ACTIVE));
}

void GameRun::Win() {
    ASSERT_TRUE(StepUntil([] {
        if (GameState::current == GameStateType::ACTIVE) EnemyController::inst->DealDamage(1e6f, false, {}, false, 0.f);
        return GameState::current == GameStateType::LEVEL_COMPLETE;
    }));
}

bool GameRun::StepUntilState(GameStateType state, float realSecondsAtMost) {
    return StepUntil([state] { return GameState::current == state; }, realSecondsAtMost);
}

}  // namespace kv
