#pragma once

#include "platform/scene/component.h"

namespace kv {

class Cost;
class EquipItem;
class Image;
class Text;

// A tap that asks for an item of the loot to be put on, from a cell or from a row. If the receive menu takes taps and
// no borrowed weapon is in the way, or the player gives that up, the robot wears it, the camera turns to the robot,
// and `onEquipped` runs.
void EquipFromLoot(EquipItem* item, Action onEquipped);

// The button that asks for it. It says beforehand what that does to the robot's power.
class EquipPrompt final : public Component {
public:
    void ShowFor(EquipItem& item);

    // scene
    Image* ground = nullptr;
    Color color_better, color_worse;
    Text* txt_powerChange = nullptr;
    Cost* costIfWorse = nullptr;
    Object* go_twinComesOff = nullptr;  // none where the player sees it anyway

    void Describe(auto& fields) {
        KV_FIELDS(ground, color_better, color_worse, txt_powerChange, costIfWorse);
        KV_OPTIONAL(go_twinComesOff);
    }
};

}  // namespace kv
