#pragma once

// What the publisher's attribution service hears of the battles. Nothing is retried or read back.
namespace kv::BattleReports {

// Keeps how the running battle ended in the player's record, until the next main menu.
void RecordResult(bool win, bool pvp);

void CheckTrackAdjust_lastLevelResult();  // reports the recorded battle, once
void TrackAdjust_onWin_special();         // reports a milestone; before the level advances

}  // namespace kv::BattleReports
