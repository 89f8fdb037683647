#pragma once

#include <string>

#include "core/kinds.h"
#include "platform/scene/component.h"

namespace kv {

class EquipItem;
class Image;
class Text;

// The item that a kind of box promises after a few openings. Only red boxes count down and deliver.
class LBoxGuarantee final : public Component {
public:
    static constexpr int STEPS = 5;

    void Init(LootBoxType type);

    void CheckAndPrepareGuarantee(bool rearmAnyway);  // shows the stored promise, or makes a new one
    EquipItem* TryGetGuarantee(bool giveNow);         // takes one step, or all; the item, now owned, if it fell due
    void CheckAndRearmIfTheSameOrBetterItem(const EquipItem* lootedItem);
    void ReduceStepsLeft_onTutorial();  // a lesson's box never takes the last step
    void SetStepsLeft(int quantity, bool save);

    int stepsLeft = 0;
    Ref<EquipItem> guarantItem;  // a hidden copy of the template, which nobody owns

    // scene
    int rarLvl = 1;
    int upLvl = 1;
    Image* img_itemBG = nullptr;
    Image* img_itemRender = nullptr;
    Text* txt_boxesLeft = nullptr;  // its text is the format: {0} the steps, {1} the plural's "S"

    void Describe(auto& fields) {
        KV_RANGE(rarLvl, 1, 100);
        KV_RANGE(upLvl, 1, 1000);
        KV_FIELDS(img_itemBG, img_itemRender, txt_boxesLeft);
    }

private:
    void ShowTemplate(int uniqueID);  // any, for an id that none has
    void InitSpecs();

    LootBoxType boxType = LootBoxType::SIMPLE;
    std::string str_boxesLeft_format;
};

}  // namespace kv
