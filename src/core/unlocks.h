#pragma once

#include "core/record/prefs_core.h"
#include "core/record/prefs_tutorial.h"

// When a feature opens, where the offers on the floors below it go by that too.
namespace kv::Unlocks {

inline constexpr int kDailyMissionsAfterLevel = 7;

inline bool DailyMissions() { return *PrefsCore::level > kDailyMissionsAfterLevel; }
inline bool Patrol() { return PrefsTutorial::FUWtutor_stage_get() != FUWStage::Lvl_fail; }  // after the first loss
inline bool LootBoxes() { return *PrefsTutorial::tutorialLootBoxStage != 0; }  // their first lesson is over

}  // namespace kv::Unlocks
