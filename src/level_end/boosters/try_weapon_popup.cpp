#include "level_end/boosters/try_weapon_popup.h"

#include "combat/player_controller.h"
#include "core/flow.h"
#include "core/player_prefs_controller.h"
#include "core/remote/my_firebase_remote_config.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slots_controller.h"
#include "equipment/item_timer.h"
#include "platform/base/number_text.h"
#include "platform/interface/button.h"
#include "platform/interface/image.h"
#include "platform/interface/text.h"
#include "presentation/sound_player.h"
#include "publisher_sdk/ads_controller.h"

namespace kv {
namespace {

using Record = PlayerPrefsController;
using Remote = MyFirebaseRemoteConfig;

Record::DisplacedItem AsDisplaced(const EquipItem* item) {
    if (item == nullptr) return {};
    return {item->UniqueID(), item->currRarityLevel(), item->currUpgradeLevel()};
}

Record::DisplacedItems WhatTheHandsHold() {
    const EquipItem* right = EquipSlotsController::inst->Slot(EquipSlotType::HAND_R)->selectedItem;
    const EquipItem* left = EquipSlotsController::inst->Slot(EquipSlotType::HAND_L)->selectedItem;
    return {AsDisplaced(right), AsDisplaced(right != nullptr && right->twoHandsWeapon ? nullptr : left)};
}

}  // namespace

KV_COMPONENT(TryWeaponPopup);

void TryWeaponPopup::Init() {
    btn_try->onClick.Connect(this, [this] {
        SoundPlayer::inst->PlayButtonClick();
        AdsController::inst->PayWithAd(this, "RV_try_weapon", [this] { Lend(); });
    });
}

bool TryWeaponPopup::TryToShowUp() {
    if (*Record::level < *Remote::try_weapon_rv_appearance_from_level_x) return false;
    if (EquipSlotsController::inst->HasTemporaryWeapon()) return false;
    offered = EquipTypePoolsController::inst->FindBestTempWeaponPrefab();
    if (offered.prefab == nullptr) return false;

    img_itemBg->sprite = EquipTypePoolsController::inst->Get_Rarity_Bg_Sprite(offered.rarity);
    img_itemRender->sprite = offered.prefab->object->Child(1)->Get<Image>()->sprite;
    txt_itemName->text = offered.prefab->itemName;
    const int battles = Remote::try_weapon_rv_for_x_levels;
    txt_battles->text = "for " + ToText(battles) + (battles == 1 ? " battle" : " battles");
    return Open();
}

void TryWeaponPopup::Lend() {
    const Record::DisplacedItems held = WhatTheHandsHold();
    EquipItem* weapon =
        EquipTypePoolsController::inst->GenerateLoot(offered.prefab, offered.rarity, offered.level, kSaveLater);
    weapon->itemTimer->Activate(Remote::try_weapon_rv_for_x_levels);
    EquipSlotsController::inst->FindAndUseSlotForItem(weapon, {}, /*vfx=*/true, /*sfx=*/true);
    Record::EquipItems_ChangedByTemp_Set(held.right, held.left, kSaveNow);
    *ItemTimer::ShowExpiredItemMsgLater = nullptr;

    PlayerController::inst->Repair();
    PlayerController::inst->PlayBonusAuraFX();
    Close();
    Flow::inst->ShowMainMenu();
}

}  // namespace kv
