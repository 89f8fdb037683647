#include "combat/weapons/abstract_weapon.h"

#include "combat/player_controller.h"
#include "combat/weapons/weapon_pool.h"
#include "equipment/equip_item.h"
#include "equipment/equip_slots_controller.h"

namespace kv {

void AbstractWeapon::Describe(Fields& fields) {
    KV_RANGE(splashRadius, 0, 4);
    KV_FIELDS(useOwnCamUpgradePos, cameraUpgradePos);
}

void AbstractWeapon::Init() {
    outlineFlash.Init(object);
    tweenReload.Set(reloadTime, [this](float share) { PlayerController::inst->OnHandReady(armedToHandRight, share); });
}

void AbstractWeapon::CheckBreakReloadTween() { tweenReload.Break(); }

bool AbstractWeapon::IsInRightHandSlot() const {
    return equipItem->selectedInSlot->equipSlotType == EquipSlotType::HAND_R;
}

void AbstractWeapon::LoadReloadTime() {
    reloadTime = Spec(Kind::Reload);
    tweenReload.SetTime(reloadTime);
}

void AbstractWeapon::Park() {
    object->SetActive(false);
    object->SetParent(WeaponPool::transform(), Keep::LOCAL_POSE);
}

AbstractEquipment* AbstractWeapon::InSlotOf(bool handRight) {
    return EquipSlotsController::inst->Slot(HandSlot(handRight))->itemAbstractEquipment;
}

bool AbstractWeapon::HelpsOtherHand(bool handRight) {
    return !handRight && EquipSlotsController::inst->Slot(EquipSlotType::HAND_L)->HoldsTwoHandWeapon();
}

}  // namespace kv
