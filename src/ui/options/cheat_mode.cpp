#include "ui/options/cheat_mode.h"

#include "core/record/prefs_core.h"
#include "core/record/prefs_missions.h"

namespace kv {

KV_COMPONENT(CheatMode);

void CheatMode::AddCoins(int amount) { PrefsCore::AddCoins(amount, /*updateTxt=*/true, /*checkNotifs=*/true); }

void CheatMode::AddCores(int amount) { PrefsCore::AddCores(amount, /*updateTxt=*/true); }

void CheatMode::AddMedals(int amount) { PrefsCore::AddPlanetPoints(amount); }

void CheatMode::AddSkipits(int amount) { PrefsCore::AddSkipits(amount, /*updateTxt=*/true); }

void CheatMode::SetMaxMissionsPerPack(int count) { PrefsMissions::Cheat_maxMissionsInPack_set(count); }

}  // namespace kv
