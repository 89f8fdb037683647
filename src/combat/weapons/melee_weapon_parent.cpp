#include "combat/weapons/melee_weapon_parent.h"

#include "combat/weapons/melee_weapon.h"

namespace kv {

KV_COMPONENT(MeleeWeaponParent);

void MeleeWeaponParent::SetWeapon(MeleeWeapon* newWeapon) {
    DisableWeapon();
    weapon = newWeapon;
    Prepare(/*checkSelected=*/false);
}

void MeleeWeaponParent::Prepare(bool checkSelected) {
    if (checkSelected) weapon = AbstractWeapon::ChooseFor(handRight, weapon);
    if (hasWeapon()) weapon->Prepare(handRight, this);
}

void MeleeWeaponParent::DisableWeapon() {
    if (hasWeapon()) weapon->Disable();
}

void MeleeWeaponParent::OnGoActive() {
    if (hasWeapon()) weapon->OnGoActive();
}

void MeleeWeaponParent::OnAttackPrepare() {
    if (hasWeapon()) weapon->OnAttackPrepare();
}

bool MeleeWeaponParent::OnAttackStart() {
    if (hasWeapon()) weapon->OnAttackStart();
    return hasWeapon();
}

void MeleeWeaponParent::OnAttack() {
    if (hasWeapon()) weapon->OnAttack();
}

void MeleeWeaponParent::OnAttackBroken() {
    if (hasWeapon()) weapon->OnAttackBroken();
}

float MeleeWeaponParent::GetSplashRadius() const { return hasWeapon() ? weapon->splashRadius : 0.f; }

const AudioClip* MeleeWeaponParent::GetBlowClip() const { return hasWeapon() ? weapon->blowClip : nullptr; }

bool MeleeWeaponParent::GetOverridenHandScale(Vector3& scale) const {
    if (!hasWeapon() || !weapon->overrideHandScale) return false;
    scale = weapon->manualHandScale;
    return true;
}

}  // namespace kv
