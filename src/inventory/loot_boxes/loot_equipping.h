#pragma once

#include "platform/base/signal.h"

namespace kv {

class EquipItem;

// A tap that asks for an item of the loot to be put on, from a cell or from a row. If the receive menu takes taps and
// no borrowed weapon is in the way, or the player gives that up, the robot wears it, the camera turns to the robot,
// and `onEquipped` runs.
void EquipFromLoot(EquipItem* item, Action onEquipped);

}  // namespace kv
