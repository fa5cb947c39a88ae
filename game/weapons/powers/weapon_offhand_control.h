#pragma once
#include "game/weapons/powers/arrow_power.h"

class InventoryItem;
class PlayerAnimation;

/// The player's other hand: holds the ranged power that he has chosen.
class WeaponOffhandControl : public Component {
public:
    Ref<SceneObject> crosshair;  // on while he aims; set by the scene

    void SetWeapon(InventoryItem& item);
    InventoryItem* GetCurrentWeaponitem() const { return currentWeaponitem.get(); }
    bool IsCharging() const { return arrowPower && arrowPower->IsCharging(); }
    bool IsPullingPlayer() const { return arrowPower && arrowPower->IsPullingPlayer(); }
    bool IsAiming() const { return crosshair && crosshair->isOn(); }
    void CheckUpgrades();
    void Cancel();
    void SetColor(Colour c);
    /// Black without a power.
    Colour GetCurrentWeaponColor() const;

private:
    Ref<InventoryItem> currentWeaponitem;
    Ref<_ArrowPower> arrowPower;
    Colour color = Colour::black;
};
