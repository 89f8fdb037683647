#pragma once

#include <string>

#include "core/kinds.h"
#include "inventory/loot_boxes/loot_chances.h"

namespace kv {

class LBoxGuarantee;

// What one box may hold. Each table is drawn once for it; an outcome grants its loot and adds it to the opening.
struct LootTables {
    std::vector<LootChance> equipment, cards, coins;
};

LootTables LootTablesOf(LootBoxType type, LBoxGuarantee* guarantee);

// What the player is told of them: how likely a box is to hold something, and how many of it.
struct LootOdds {
    bool besidesItems = false;  // drawn for itself: only the odds of the items add up to all boxes
    std::string what;
    int least = 0, most = 0;
    float percent = 0.f;
};
std::vector<LootOdds> LootOddsOf(LootBoxType type);

}  // namespace kv
