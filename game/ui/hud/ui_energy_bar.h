#pragma once
#include "engine/engine.h"

class UIEnergyBlock;

/// A row of blocks, one a point.
class UIEnergyBar : public Component {
public:
    // Set by the scene.
    Colour color = Colour::white, medHpColor = Colour::white, oneHpColor = Colour::white;
    Ref<SceneObject> block;  // template
    Vec2 sizePerBlock{40, 40};
    int baseMaxHealth = 3;  // blocks when the record has none

    int maxHealth = 0;                       // with the bonus
    int healthBonus = 0;                     // from enchantments; not part of the record
    std::vector<Ref<UIEnergyBlock>> blocks;  // from left to right

    /// Builds the bar anew with `count` full blocks.
    virtual void SetPermanentHP(float count);
    void SetHealthBonus(int bonus);
    /// The first `points` blocks are charged, the others empty.
    void SetValue(int points);
    /// One block more; hits in quick succession count once.
    void GainCharge();
    void LoseCharge(int count);
    void RestoreAll();
    bool HasCharge() const;
    bool HasMaxCharge() const;
    int GetChargeCount() const;
    int GetMaxHealth() const { return maxHealth; }
    /// The last block that is charged, or none.
    UIEnergyBlock* GetLastHP() const;

    void onStart() override;
    void onStep() override;

protected:
    /// Without what enchantments add.
    virtual int ownHealth() const { return baseMaxHealth; }

private:
    void createBlocks(int count);
    void colourBlocks();
    Colour currentColor;
    float hitTimer = 0;
};

/// That of the player's health keeps how many blocks there are: in the save record and as his maximum
/// health.
class UIHealthEnergyBar : public UIEnergyBar {
public:
    static inline Ref<UIHealthEnergyBar> instance;

    /// Heals the player, too.
    void SetPermanentHP(float count) override;

    void onCreate() override { instance = this; }
    void onStart() override;

protected:
    int ownHealth() const override;
};

/// That of a weapon which reloads the ranged powers shows their charges.
class UIArrowEnergyBar : public UIEnergyBar {
public:
    static inline Ref<UIArrowEnergyBar> instance;

    void onCreate() override { instance = this; }
    void onStep() override;
};
