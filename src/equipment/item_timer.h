#pragma once

#include "platform/scene/component.h"

namespace kv {

class EquipItem;
class Text;

// The battles that a temporary item has left, and the badge on its tile that shows them.
class ItemTimer : public Component {
public:
    // After a lost battle the news that an item expired waits here. The main menu runs and clears it.
    static inline PerRun<Action> ShowExpiredItemMsgLater;
    // An item expired: the display of the total power should hide after so many seconds.
    static inline Signal<float> powerNewsEnds;

    void Init(EquipItem* owner);
    void CheckState();  // refreshes the badge

    bool Activated() const { return counter >= 0; }  // the item is temporary
    int Counter() const { return counter; }
    void Activate(int battles);
    void OnLvlEnd(bool win);  // counts a battle; the last one takes the item away

    // scene
    Text* text_battlesLeft = nullptr;
    void Describe(auto& fields) { KV_FIELDS(text_battlesLeft); }

private:
    void StoreCounter() const;
    void Expire(bool win);
    void PutReplacedItemsBackOn() const;

    EquipItem* item = nullptr;
    int counter = -1;
};

}  // namespace kv
