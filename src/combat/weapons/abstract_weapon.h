#pragma once

#include "combat/weapons/abstract_equipment.h"
#include "combat/weapons/outline_flash.h"
#include "presentation/transform_values.h"
#include "presentation/tween.h"

namespace kv {

enum class WeaponType { MELEE = 0, GUN = 1, MACHINEGUN = 2 };

// What melee weapons and guns share: a hand that holds it, and that hand's reload.
class AbstractWeapon : public AbstractEquipment {
public:
    void Init() override;
    void SelectThisEquip(bool /*withSFX*/) override {}
    void Unselect(bool /*withSFX*/) override {}

    virtual void OnGoActive() {}       // a fight starts: the item's numbers are read
    virtual void OnAttackPrepare() {}  // the attack button went down
    virtual float GetOneStrikeDamage() = 0;
    void CheckBreakReloadTween();  // the hand has become ready by other means

    // The weapon that a hand's slot brings into a fight. A two-hand weapon is the right hand's.
    static AbstractWeapon* InSlotOf(bool handRight);
    static bool HandIsTakenByOther(bool handRight);

    WeaponType weaponType = WeaponType::MELEE;
    bool armedToHandRight = false;
    float damage = 0.4f;
    float reloadTime = 1.f;  // seconds

    // scene
    float splashRadius = 0.f;
    bool useOwnCamUpgradePos = false;
    TransformValues cameraUpgradePos;
    void Describe(auto& fields) {
        KV_RANGE(splashRadius, 0, 10);
        KV_FIELDS(useOwnCamUpgradePos, cameraUpgradePos);
    }

protected:
    bool IsInRightHandSlot() const;
    void LoadReloadTime();
    void Park();  // off, under the weapon pool

    TweenValue tweenReload;
    OutlineFlash outlineFlash;
};

}  // namespace kv
