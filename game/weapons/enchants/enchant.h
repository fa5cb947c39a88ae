#pragma once
#include "game/actors/damageable.h"
#include "game/weapons/inventory_item.h"

/// An enchantment: a rule of the fight that changes while the player wears it, or that only one
/// attack of a weapon has. Whatever it doesn't care about stays as it is.
class _Enchant : public Component {
public:
    using DamageType = Damageable::DamageType;

    // Set by the scene.
    Colour color;       // of its charm
    Colour arrowColor;  // arrows keep that of their power
    DamageType damageType = DamageType::Standard;
    DamageType arrowDamageType = DamageType::Standard;
    int hpModifier = 0;
    float arrowChargeTimeMultiplier = 1;

    InventoryItem* GetItem() const { return _itemId.get(); }
    void SetItem(InventoryItem* item) { _itemId = item; }

    virtual void Init(SceneObject* sourceBone) { weaponBone = sourceBone; }
    /// A blow or an arrow has hit.
    virtual void ActiveAbility(Damageable& /*target*/, float /*damageValue*/) {}
    /// A heavy blow has struck the ground.
    virtual void ActiveHeavyAbility(Vec3 /*sourcePoint*/, float /*damageValue*/, float /*range*/) {}
    /// A shot has hit a wall or has ended.
    virtual void ActiveArrowAbility(Vec3 /*point*/, Vec3 /*oldVelocity*/) {}
    virtual float DamageModifier(float value) const { return value; }
    virtual float ArrowDamageModifier(float value) const { return value; }
    virtual bool CanGetKnockedOver(DamageType) const { return true; }
    virtual float BombDamageModifier(float value) const { return value; }
    virtual float MovementSpeedModifier(float value) const { return value; }
    virtual float EnemyVisionDistanceModifier(float value) const { return value; }
    virtual bool ForcePlantGrow() const { return false; }
    virtual bool Lightfoot() const { return false; }
    virtual bool ImmuneTo(DamageType) const { return false; }

protected:
    Ref<SceneObject> weaponBone;
    Ref<InventoryItem> _itemId;
};
