#include "core/game_state.h"

#include "core/fight.h"

namespace kv {

bool GameState::BattleIsOn() {
    if (inBattleTrigger != InBattleTrigger::IN_MENU) return inBattleTrigger == InBattleTrigger::GAME_STARTED;
    return Fight::now->missionStarted || Fight::now->pvpBattleStarted || Fight::now->challengeStarted;
}

}  // namespace kv
