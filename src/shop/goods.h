#pragma once

#include <string_view>

#include "platform/base/signal.h"
#include "platform/scene/sequence.h"

// The steps that several offers and rewards have in common.
namespace kv {

class CustomizationCell;
class EquipItem;

// Makes and saves the item. Outside a battle it is put on, if a slot is empty or holds something less rare.
EquipItem* GiveEquipment(const EquipItem* itemTemplate, int rarity);

CustomizationCell* OutfitOnOffer(CustomizationCell* preferred);  // another one, if the player owns that and any is left
void GiveOutfit(CustomizationCell& cell);                        // and puts it on
void QueueOutfit(const CustomizationCell& cell);                 // in IncomeVIP

// Shows the inventory's and the shop's button for rewards to land on, unless the whole bar is up.
void CatchRewards(float delay, float hideAfter);
void SayRestored(std::string_view pack);

bool BannerIsInTheWay();

Sequence TwoFrames();

}  // namespace kv
