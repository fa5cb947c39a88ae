#pragma once
#include "engine/engine.h"

class CharacterMovementControl;
class ChargeDashPower;
class Damageable;
class DamageablePlayer;
class DashPower;
class InputLock;
class InventoryItem;
class LadderClimber;
class PlayerAnimation;
class PlungingAttack;
class WeaponAttackReferences;
class WeaponOffhandControl;
class _Weapon;

/// The player's melee weapon: brings it into his hand or its holster, starts its attacks, passes
/// on what his clips tell, and limits how many swings follow one another.
class WeaponControl : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> weaponBone, weaponBoneOffhand;  // the hands
    Ref<SceneObject> weaponBoneHolster;              // none: stays in the hand
    Ref<SceneObject> daggerHolsterL, daggerHolsterR;
    Ref<SceneObject> playerVisuals;
    Ref<PlayerAnimation> animationControl;
    float timeBetweenAttacks = 0.15f;  // seconds after a swing until the stamina is back
    float maxStamina = 3;

    Ref<InventoryItem> weaponRight, currentWeaponitem;
    Ref<InventoryItem> weaponRightAlt;  // at hand: "SwitchWeapon" lets the two change places
    Ref<SceneObject> weaponPrefab, currentWeaponReference;
    Ref<WeaponAttackReferences> weaponAttacks;
    Ref<_Weapon> lightAttack;                              // every weapon has it
    Ref<_Weapon> heavyAttack, rollAttack, hookshotAttack;  // some do
    float stamina = 0;                                     // swings left in this combo
    float staminaTimer = 0;                                // seconds until they are back
    bool slashDirection = true;                            // of the next swing

    // --- Requests
    void LightAttack();
    void HeavyAttackCharge();  // once a step while it is held
    void LightAttackCharge();
    void RollAttack();
    void DebufferRollingAttack();
    void DashSlash();
    void Cancel();
    void ClearBuffers();
    /// For PlayerEquipment: `right` is the first right-hand slot, else the second.
    void SetWeapon(bool right, InventoryItem& item);
    void SetDirectionVector(Vec3 dir);
    void RotateToDirection();
    void SetMouseHeavySlash(bool on);
    void DropWeapon(Vec3 dir);
    void SetUpgraded();
    void HeavyEnchantEffect(Vec3 point, float damage, float range);
    void SuccessfulHit(Damageable& target, float damage);
    void SetWeaponColor(Colour c);
    void ForceLateUpdate();
    void GodModeBigDmg();
    void UseStamina(float amount);
    void AttackInProgress() { staminaTimer = timeBetweenAttacks; }
    void ResetStamina() { stamina = std::max(stamina, maxStamina); }

    // --- Questions
    float GetStamina() const { return stamina; }
    std::string GetCurentWeaponId() const;
    InventoryItem* GetCurrentWeaponitem() const { return currentWeaponitem.get(); }
    bool IsWeaponHeavy() const;
    bool LightAttackUsesCharge() const;
    bool NeedToChargeLight() const;
    bool NeedToChargeHeavy() const;
    bool IsChargingHeavy() const;
    bool IsAttacking() const;  // the light attack
    bool IsAnyAttackActive() const;
    bool IsHeavyAttackActive() const;
    bool IsRollingAttackActive() const;
    bool RollAttackActiveOrBuffered() const;
    bool IsRollingAttackActiveFrames() const;
    bool IsSlashing() const;
    bool IsStriking() const;  // with any attack, or charges one
    float GetPlungingDamage() const;

    // --- What the player's clips tell
    void Anim_StartedSlash();
    void Anim_SlashShowVisuals();
    void Anim_SlashCheckBulletHits();
    void Anim_SlashDamage();
    void Anim_SlashRecover();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    void switchWeapon(InventoryItem& item);
    void spawnWeapon();
    void takeChosenWeapon();
    bool canDoAction() const;
    /// The one that the clip in play belongs to.
    Ref<_Weapon> attackOfClip() const;
    bool mustBeHolstered() const;
    bool isInUse() const;
    void takeInHand();
    void holster();

    Ref<PlungingAttack> plungingAttack;
    Ref<CharacterMovementControl> moveControl;
    Ref<DashPower> dash;
    Ref<WeaponOffhandControl> arrow;
    Ref<ChargeDashPower> chargeDash;
    Ref<InputLock> inputLock;
    Ref<LadderClimber> climber;
    bool hookSlash = false;  // the blow at the end of a pull waits for its clip
    bool godmode = false;
    float preGodDmg = 0;
    float singleFrameBuffer = 0;  // seconds until a heavy weapon is back in the hand
};
