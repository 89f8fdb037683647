#pragma once

#include "core/mission_description.h"

// A mission keeps only ids. These helpers join it to the enemies and to the player's robot.
namespace kv {

class Enemy;

namespace Missions {

void AddEnemy(MissionDescription& mission, const Enemy& enemy);
Enemy& EnemyOf(const MissionDescription& mission, int battle = 0);

bool IsSquad(const MissionDescription& mission);
bool IsBoss(const MissionDescription& mission);  // it is led by one

// The stored mission of the place that `mission` names. False if it cannot be read or names no enemy.
bool Load(MissionDescription& mission);

// Weighs it against what the player wears now: its `enemyPower` and `currentRelativeHardness`. The
// enemy's limiters may lower its level.
void CalculateRelativeHardness(MissionDescription& mission);

}  // namespace Missions
}  // namespace kv
