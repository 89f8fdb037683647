#pragma once

#include "core/game_state.h"

namespace kv {

// The robot is down: the loss is recorded, and the player may retry, or goes on to the next round.
class GSt_levelLost final : public GameState {
public:
    class GSt_revive;

    static PerRun<GSt_levelLost> inst;

    static constexpr int GOLDA_FOR_LVL_FAIL = 25;

    GSt_levelLost() : GameState(GameStateType::LEVEL_LOST) {}
    void Apply() override;

    void OnButtonRetryPressed();
};

// The robot gets up again, and a short intro leads back to ACTIVE.
class GSt_levelLost::GSt_revive final : public GameState {
public:
    static PerRun<GSt_revive> inst;

    GSt_revive() : GameState(GameStateType::REVIVE) {}
    void Apply() override;

    static void Rivive(bool isPvp);
};

}  // namespace kv
