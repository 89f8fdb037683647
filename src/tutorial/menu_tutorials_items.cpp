// The lessons in the inventory: equipping, upgrading and merging.

#include "core/player_prefs_controller.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slot.h"
#include "equipment/equip_slots_controller.h"
#include "inventory/equip_item_screen.h"
#include "inventory/inventory_menu.h"
#include "inventory/items_scroll_list_controller.h"
#include "inventory/merge/flask_btn.h"
#include "inventory/merge/merge_system.h"
#include "inventory/total_pwr.h"
#include "platform/interface/button.h"
#include "platform/interface/rect.h"
#include "tutorial/fuw_tutorial.h"
#include "tutorial/menu_blocking_collider.h"
#include "tutorial/menu_tutorials.h"
#include "tutorial/tutorial_controller.h"
#include "ui/menu/mm_btn.h"
#include "ui/menu/new_main_menu.h"

namespace kv {
namespace {

using enum InMenuTutorial;
using Record = PlayerPrefsController;

constexpr int kMergeLevel = 9;
constexpr float kPauseBeforeEquip = 0.15f;
constexpr float kPauseBeforeUpgrade = 0.8f;
constexpr float kPauseBeforeMerge = 0.4f;
constexpr float kPauseBeforeMergeButton = 0.25f;
constexpr float kPauseBeforeTotalPower = 0.1f;
constexpr float kTravelToFlaskTime = 0.35f;
constexpr float kTravelTime = 0.3f;
constexpr ShopHint::Placement kBelowTile{{0.f, -130.f}, 180.f, {0.f, -127.f}, {225.f, 225.f}};

bool InventoryCanOpen() { return NewMainMenu::inst->ButtonOf(MenuPage::INVENTORY)->CanShowUpThisMenu(); }
const EquipSlot& ShieldSlot() { return *EquipSlotsController::inst->GetSlotForTutorial(); }

// The tile that the lesson's press will put into the flask.
Rect* FirstTileToMerge() {
    const EquipItem* first = ItemsScrollListController::inst->object->GetInChildren<EquipItem>(Search::ACTIVE_ONLY);
    return first != nullptr ? first->object->Get<Rect>() : InventoryMenu::inst->merge_tutorial_btn->GetRect();
}

}  // namespace

bool MenuTutorials::CheckStartEquipItemTutorial(bool startAnyway) {
    const bool due = !Record::tutorial_Item_Equip_Complete && *Record::tutorialLootBoxStage >= 2 && InventoryCanOpen();
    if (!due && !startAnyway) return false;
    itemToEquip = ItemsScrollListController::inst->GetFirstUnequippedItem();
    if (itemToEquip == nullptr) return false;
    Begin(ITEM_EQUIP);
    After(kPauseBeforeEquip, [this] { PointAt(MenuPage::INVENTORY); });
    return true;
}

void MenuTutorials::FollowEquipping() {
    InventoryMenu& inventory = *InventoryMenu::inst;
    EquipItemScreen& screen = *EquipItemScreen::inst;
    On(inventory.showing, ITEM_EQUIP, [this] { LeaveControl(); });
    On(inventory.shown, ITEM_EQUIP,
       [this] { PointAt(itemToEquip != nullptr ? itemToEquip->object : nullptr, kBelowTile, kSlowFade); });
    On(screen.showing, ITEM_EQUIP, [this] { LeaveControl(); });
    On(screen.shown, ITEM_EQUIP,
       [this, &screen] { PointAt(screen.GetEquipBtn_forTutorial()->object, ShopHint::equipBtnPos, kSlowFade); });
    On(EquipItemScreen::itemEquipped, ITEM_EQUIP, [this] {
        End();
        StartSequence(ReturnToMap());
    });
    EquipItemScreen::itemEquipped.Connect(this, Record::SetTutorial_ItemEquip_Complete);
}

void MenuTutorials::StartItemUpgradeTurorial() {
    TutorialController::inst->EnsureShieldIsEquipped();
    Begin(ITEM_UPGRADE);
    After(kPauseBeforeUpgrade, [this] { PointAt(MenuPage::INVENTORY); });
}

void MenuTutorials::FollowUpgrade() {
    InventoryMenu& inventory = *InventoryMenu::inst;
    EquipItemScreen& screen = *EquipItemScreen::inst;
    On(inventory.showing, ITEM_UPGRADE, [this] {
        shopHint->ShowPointToEquipSlot(ShieldSlot());
        OfferNothing();
    });
    On(inventory.shown, ITEM_UPGRADE, [this] { Offer(ShieldSlot().object); });
    On(screen.showing, ITEM_UPGRADE, [this] { LeaveControl(); });
    On(screen.shown, ITEM_UPGRADE, [this, &screen] {
        screen.HighlightResourcesForUpgrade();
        Offer(screen.btn_upgrade->object);
        TutorialController::inst->ShowUpgradeHint1();
    });
    On(EquipItemScreen::resourcesHighlightComplete, ITEM_UPGRADE, [this, &screen] {
        if (upgradeBtnClicked) return;
        TutorialController::inst->HideUpgradeCaption();
        shopHint->Show(ShopHint::upgradeBtnPos, kSlowFade, screen.btn_upgrade->GetRect());
    });
    On(EquipItemScreen::upgradeBought, ITEM_UPGRADE, [this, &screen] {
        // The button stays on offer while it can be paid: after that its press would lead into the shop.
        if (!screen.btn_upgrade->object->IsActiveSelf()) OfferNothing();
        if (std::exchange(upgradeBtnClicked, true)) return;
        FUWtutorial::OnUpgradeBought();
        shopHint->Unparent();
        shopHint->Hide({}, kArrowHideTime);
        screen.HighlightItemPower();
        TutorialController::inst->ShowUpgradeHint2();
    });
    On(EquipItemScreen::powerHighlightComplete, ITEM_UPGRADE, [this] { ItemPowerHighlightComplete(); });
    On(TutorialController::equipmentPowerHintTapped, ITEM_UPGRADE, [this] { ItemPowerHighlightComplete(); });
    TotalPWR::highlightComplete.Connect(this, [this] {
        // By now the caption may be the call for revenge.
        if (!std::exchange(hintHiddenAfterTotalPWR_Complete, true) && !holdsMenu)
            TutorialController::inst->HideUpgradeCaption();
    });
}

void MenuTutorials::ItemPowerHighlightComplete() {
    TutorialController::inst->HideUpgradeCaption();
    End();
    FUWtutorial::OnItemUpgradeTutorialComplete();
    After(kCaptionOutTime + kPauseBeforeTotalPower, [] {
        TotalPWR::inst->PlayHighlight();
        TutorialController::inst->ShowUpgradeHint3();
    });
}

bool MenuTutorials::CheckStartMergeTurorial() {
    if (Record::tutorialMergeComplete || *Record::level < kMergeLevel || !InventoryCanOpen()) return false;
    if (!MergeSystem::inst->IsMergeAvailable(/*fullCheck=*/true)) return false;
    Begin(ITEM_MERGE);
    After(kPauseBeforeMerge, [this] { PointAt(MenuPage::INVENTORY); });
    return true;
}

void MenuTutorials::FollowMerge() {
    InventoryMenu& inventory = *InventoryMenu::inst;
    MergeSystem& merge = *MergeSystem::inst;
    On(inventory.showing, ITEM_MERGE, [this] {
        shopHint->GoToPos(ShopHint::flaskBtnPos, kTravelToFlaskTime, rt_flask);
        OfferNothing();
    });
    On(inventory.shown, ITEM_MERGE, [this] { Offer(FlaskBtn::inst->btn->object); });
    On(merge.showing, ITEM_MERGE, [this] {
        OfferNothing();
        shopHint->GoToPos(ShopHint::decoParentPos, kTravelTime, FirstTileToMerge());
    });
    On(merge.shown, ITEM_MERGE, [this, &inventory] {
        shopHint->transformFollow = FirstTileToMerge();  // the list has been sorted anew
        MenuBlockingCollider::inst->PrepareMockBtn_norm(inventory.merge_tutorial_btn->object, FirstTileToMerge());
    });
    On(InventoryMenu::mergeableItemClicked, ITEM_MERGE, [this, &merge] {
        OfferNothing();
        shopHint->GoToPos(ShopHint::mergeButtonPos, kTravelTime, merge.go_btnMerge->Get<Rect>());
        After(kPauseBeforeMergeButton, [this, &merge] { Offer(merge.go_btnMerge); });
    });
    On(MergeSystem::mergeButtonClicked, ITEM_MERGE, [this] {
        End();
        MenuBlockingCollider::inst->Toggle(true);  // the running merge has it now, and gives it back
    });
    MergeSystem::mergeButtonClicked.Connect(this, Record::SetTutorialMergeComplete);
}

}  // namespace kv
