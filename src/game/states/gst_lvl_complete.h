#pragma once

#include "core/game_state.h"
#include "platform/scene/sequence.h"

namespace kv {

// A won battle: it pays, advances the campaign and shows the win screen.
class GSt_lvlComplete final : public GameState {
public:
    static PerRun<GSt_lvlComplete> inst;

    static constexpr int MIN_GOLDA_FOR_PVP_BATTLE_COMPLETE_DEFAULT = 50;   // won with no health left
    static constexpr int MAX_GOLDA_FOR_PVP_BATTLE_COMPLETE_DEFAULT = 200;  // won unharmed
    static constexpr int MIN_GOLDA_FOR_LVL_COMPLETE_DEFAULT = 100;         // when the mission pays nothing

    GSt_lvlComplete() : GameState(GameStateType::LEVEL_COMPLETE) {}
    void Apply() override;

    // The player leaves the win screen. Both amounts are in the wallet already; they only fly in.
    void OnButtonNextPressed(int goldaAddedOverDefault, int coresAdded);

    int goldaForLvlComplete_default = 0;  // what the battle paid
    int goldaBefore = 0;                  // the balance before that

private:
    Sequence LvlCompleteCrt();
};

}  // namespace kv
