#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

/// Tuning values and layer sets that the whole game shares; set in the game manager's scene.
class Globals : public Component {
public:
    static inline Ref<Globals> instance;

    // Worn for a moment by who is hit.
    Material whiteFlashMaterial;
    Material glowMaterial;
    Material electrocuteMaterial;

    LayerMask solidLayers;
    LayerMask solidLayersIncHookshot;
    LayerMask floorLayers;
    LayerMask safeFloorLayers;
    LayerMask waterLayers;
    LayerMask enemyLayers;
    LayerMask hittableLayers;

    // Flashes of who is hit.
    Colour flashColor0{1, 1, 1, 1};
    Colour flashColor1{1, 0, 0, 0.8f};
    Colour flashColor2{0, 0, 0, 1};
    Colour glowColor{227, 101, 255, 255};  // far above 1: it glows
    Colour pink{227, 101, 255, 255};
    Colour flashLightningColor{0.1f, 0.1f, 0.1f, 1};
    Colour flashBurnColor0{0.1f, 0.1f, 0.1f, 1};
    Colour flashBurnColor1{0.1f, 0.1f, 0.1f, 1};
    Colour flashPoisonColor0{0.1f, 0.1f, 0.1f, 1};
    Colour flashPoisonColor1{0.1f, 0.1f, 0.1f, 1};

    std::vector<Ref<SceneObject>> burnDebuff;

    // What a stat level costs and gives.
    static constexpr int usualBaseCost = 10, usualIncrease = 50;
    int baseUpgradeCost = usualBaseCost;
    int upgradeIncreasePerLevel = usualIncrease;
    std::vector<int> upgradeCostPerLevel;
    float meleeDamagePerUpgrade = 0;
    float meleeRangePerUpgrade = 0;
    float rangedDamagePerUpgrade = 0;
    float speedPerUpgrade = 0;
    float rollSpeedPerUpgrade = 0;
    float hastePerUpgrade = 0;

    static bool IsLayerSolid(int layer);
    static bool IsInLayerMask(int layer, LayerMask layermask) { return layermask.has(layer); }
    /// The burn effect of this kind; the first one for an index outside the list.
    SceneObject* GetBurnDebuff(int index) const;

    void onCreate() override;
    void onQuit() override;  // the settings are saved when the player leaves the game
};
