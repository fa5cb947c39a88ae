#pragma once
#include <array>

#include "game/actors/damageable.h"

class InventoryItem;
class _Enchant;

/// The enchantments that the player wears. Every question goes through all of them in the order of
/// their slots. Which ones they are outlives the player, and stands in the save record.
class EnchantController : public Component {
public:
    using DamageType = Damageable::DamageType;

    static inline Ref<EnchantController> instance;
    static inline std::array<std::string, 4> enchantIds;

    int maxEnchants = 4;
    std::vector<Ref<_Enchant>> enchants;  // by slot; some are free

    /// None takes the old one off.
    void SetEnchant(int slot, InventoryItem* item);
    /// In a free slot, or in place of the one that he has worn longest.
    void PutOn(InventoryItem& item);
    void TakeOff(std::string_view id);
    bool HasFreeSlot() const;
    _Enchant* GetEnchant(int slot) const;
    InventoryItem* GetItem(int slot) const;
    static bool HasEnchantEquipped(std::string_view id);

    void ActiveAbility(Damageable& target, float damage);
    void ActiveArrowAbility(Vec3 point, Vec3 oldVelocity);
    float DamageModifier(float value) const;
    float ArrowDamageModifier(float value) const;
    float BombDamageModifier(float value) const;
    float MovementSpeedModifier(float value) const;
    float EnemyVisionDistanceModifier(float value) const;
    float ArrowChargeTime(float seconds) const;
    bool CanGetKnockedOver(DamageType type) const;
    bool ImmuneTo(DamageType type) const;
    bool Lightfoot() const;
    bool ForcePlantGrow() const;
    /// For a player who needs no seeds.
    static bool GrowsPlants() { return instance && instance->ForcePlantGrow(); }
    /// For flames that strike others down like a blow.
    static bool IsFireproof() { return instance && instance->ImmuneTo(DamageType::Fire); }
    DamageType GetMeleeDamageType(DamageType type) const;
    DamageType GetArrowDamageType(DamageType type) const;

    void onCreate() override { instance = this; }
    void onStart() override;

private:
    void moveUp(std::size_t emptied);
    static void readRecord();
    static void writeRecord();
};
