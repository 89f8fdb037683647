#include "support/game_run.h"

#include <gtest/gtest.h>

#include "game/game_manager.h"
#include "platform/interface/button.h"
#include "ui/menu/big_buttons.h"

namespace kv {

void GameRun::Start() {
    Load("game")->Find("BootScreen")->SetActive(false);
    GameManager::CanLoadGame = true;
    Step();
}

void GameRun::StartFight() {
    ASSERT_TRUE(StepUntil([] { return ButtonPlay::inst->IsOn(); }));
    ButtonPlay::inst->button->onClick.Raise();
    ASSERT_TRUE(StepUntilState(GameStateType::ACTIVE));
}

bool GameRun::StepUntilState(GameStateType state, float realSecondsAtMost) {
    return StepUntil([state] { return GameState::current == state; }, realSecondsAtMost);
}

}  // namespace kv
