#pragma once

#include "core/kinds.h"
#include "platform/scene/component.h"

namespace kv {

class LBoxOffer;
class LBoxOffer_Advanced;
class LBoxOffer_Simple;
class LBoxOffer_Ultra;
class LBoxOfferFX;
class LBoxReceiveMenu;
enum class InMenuTutorial;

// The door to the loot boxes, and their section of the shop. Blue and red boxes wait there; green ones are opened
// by whoever grants them:
//
//     LBoxesController::inst->AddBoxesFromOutside(LootBoxType::SIMPLE, 3, /*sfx=*/true, kSaveNow);
//     if (LBoxesController::inst->OpenGreenLootBoxes(Owned(this, [this] { ShowUp(); }))) HideDown();
class LBoxesController final : public Component {
public:
    static inline Ref<LBoxesController> inst;

    void Init();

    void AddBoxesFromOutside(LootBoxType boxType, int quantity, bool sfx, bool write);
    int BoxesQuantity(LootBoxType boxType) const;
    int TotalBoxesQuantity_visible() const;  // those that the shop shows

    // Hides the menu's page and bar, and opens every green box held. When the player is done, both come back and the
    // action runs. False: there is no green box, or the page cannot go now.
    bool OpenGreenLootBoxes(Action restoreAdditionalMenu = {});

    // For the shop.
    void On_IAP_Open();                      // it begins to show
    bool OpenRemainingGreenLBx_iapOpened();  // it has shown; true: it must hide, and is reopened afterwards
    void On_IAP_Close();                     // it begins to hide
    void Deact();                            // it has hidden
    void ApplyRemoteConfig();

    Object* GetButtonForTutorial(InMenuTutorial stage) const;

    // For the offers.
    static bool ReopenShop();  // false if it did not begin to show
    static double FreeBoxesCooldownSeconds();

    // scene
    LBoxOffer_Simple* boxes_simple = nullptr;
    LBoxOffer_Advanced* boxes_advanced = nullptr;
    LBoxOffer_Ultra* boxes_ultra = nullptr;
    LBoxReceiveMenu* lBoxReceiveMenu = nullptr;

    void Describe(auto& fields) { KV_FIELDS(boxes_simple, boxes_advanced, boxes_ultra, lBoxReceiveMenu); }

    LBoxOffer* OfferOf(LootBoxType boxType) const;  // none for a number that is no kind of box

private:
    std::array<LBoxOffer*, 2> ShownOffers() const;

    std::vector<LBoxOfferFX*> offerFXs;
};

}  // namespace kv
