#include "equipment/item_bump.h"

#include "equipment/equip_slots_controller.h"

namespace kv {

float ItemBump(float share) { return EquipSlotsController::inst->curve_slotApplyItem.Evaluate(share); }

float ItemSquash(float share) { return EquipSlotsController::inst->slotScaleDelta_applyItem * ItemBump(share); }

}  // namespace kv
