#include "support/game_run.h"

#include <gtest/gtest.h>

#include "game/game_manager.h"

namespace kv {

void GameRun::Start() {
    Load("game")->Find("BootScreen")->SetActive(false);
    GameManager::CanLoadGame = true;
    Step();
}

void GameRun::StartFight() {
    Flow::inst->OnPlayButtonPressed();
    ASSERT_TRUE(StepUntilState(GameStateType::ACTIVE));
}

bool GameRun::StepUntilState(GameStateType state, float realSecondsAtMost) {
    return StepUntil([state] { return GameState::current == state; }, realSecondsAtMost);
}

}  // namespace kv
