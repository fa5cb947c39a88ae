#pragma once
#include "game/weapons/powers/arrow_power.h"

class Damageable;
class GroundSensor;
class InputLock;
class InventoryItem;
class PlayerAnimation;
class PlayerInputControl;
class PlayerMovementControl;
class WeaponControl;

/// The player's other hand: holds the ranged power that he has chosen. With a pad he aims while
/// "LockMoveAim" is held and draws with "Shoot"; on a touch screen "Shoot" does both, and so does
/// "MouseShoot", towards the mouse.
class WeaponOffhandControl : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> crosshair;  // on while he aims
    Ref<SceneObject> weaponBoneOffhand;
    Ref<PlayerAnimation> animationControl;
    Curve cameraCurve;  // how far the camera leans towards the aim, by the draw

    /// Only a power; anything else is ignored.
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

    void onStart() override;
    void onStep() override;

private:
    void switchWeapon(InventoryItem& item);
    void spawnWeapon(const Ref<SceneObject>& weaponPrefab);
    bool mayAim() const;
    bool wantsToAim();
    void aim();
    void stopAiming();
    void turnToAim();
    Vec3 towardsMouse() const;
    void letGo();
    void clearAiming() { lockAimHeld = lockAimHeldBuffer = false; }
    void showCrosshair(float scale);

    Ref<InventoryItem> currentWeaponitem;
    Ref<_ArrowPower> arrowPower;
    Ref<PlayerMovementControl> moveControl;
    Ref<PlayerInputControl> inputControl;
    Ref<GroundSensor> groundSensor;
    Ref<InputLock> inputLock;
    Ref<Damageable> dmg;
    Ref<WeaponControl> mainWeaponControl;
    float onGroundTester = 0;  // seconds on the ground, up to a quarter; the air takes them off
    bool lockAimHeld = false, lockAimHeldBuffer = false;  // now, and in the last step
    bool mouseShootHeld = false, mouseShootWasHeld = false;
    float crosshairScale = 0;
};
