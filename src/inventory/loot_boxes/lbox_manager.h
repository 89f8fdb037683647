#pragma once

#include "core/kinds.h"
#include "inventory/loot_boxes/united_loot.h"
#include "platform/scene/component.h"

namespace kv {

class LBoxOffer;

// The store of one kind of box: how many the player holds, and what opening them yields.
class LBoxManager final : public Component {
public:
    static inline PerRun<int> Last_Time_Opened_LB{-1};  // the campaign level
    static inline PerRun<UnitedLoot> unitedLoot;        // of the latest opening; its lists keep their room

    void Init(LBoxOffer* owner);

    LootBoxType BoxType() const { return boxType; }
    int BoxesQuantity() const { return boxesQuant; }
    void AddBoxes(int quantity, bool sfx, bool write);  // a negative quantity takes some away

    void OpenBox(bool open_all_or_one);  // when the dropped box has landed; hands the loot to the reveal
    int DrawLoot(int boxes);             // the drawing alone, into unitedLoot; answers how many boxes it used up

    // For the loot tables.
    static void UnitedLoot_Add_Equip(EquipItem* item);
    static void UnitedLoot_Add_UpCard(UpCard* card);
    static void UnitedLoot_Add_Coin(int coins) { unitedLoot->coinReward += coins; }

    // The coins of an opening are stored with it as owed, and count when its reveal is sent away. If the game is
    // closed before that, they count at the next start.
    static void PayPendingCoins(bool withEffect);

    // The first box that was bought holds something better. Whatever happens before it is opened, that stays owed.
    void OweSpecialLoot(bool owed);
    bool giveSpecialLootForFirstBoughtLB = false;

    // scene
    LootBoxType boxType = LootBoxType::SIMPLE;

    void Describe(auto& fields) { KV_FIELDS(boxType); }

private:
    static void UnitedLoot_Start();
    static void UnitedLoot_End();
    bool TakeTutorialLoot();
    void DrawEquipment();

    int boxesQuant = 0;
    LBoxOffer* boxOffer = nullptr;
};

}  // namespace kv
