#pragma once

#include <string_view>

// Steps that more than one state takes.
namespace kv::BattleSteps {

// The pauses of an intro, after its announcement and after the controls appear.
inline constexpr float kAnnouncementTime = 0.4f;
inline constexpr float kControlsTime = 0.6f;

void AnnounceFight(bool pvp);  // the robot taunts, and "FIGHT" or the round shows
void ShowHealthBar(bool pvp);
void HideControls();
void RememberKindOfBattle();  // its features clear their own flags while the battle ends
void LogLevelEvent(std::string_view ending);
void GotoCleanUp();

}  // namespace kv::BattleSteps
