/*
 * Makes the scene's shared tuning values reachable through one instance, set when the component is
 * created, and saves the configuration when the game quits.
 */
#include "game/core/globals.h"

#include "game/core/game_config.h"

COMPONENT(Globals, Component,
          FIELDS(whiteFlashMaterial, glowMaterial, electrocuteMaterial, solidLayers,
                 solidLayersIncHookshot, floorLayers, safeFloorLayers, waterLayers, enemyLayers,
                 hittableLayers, flashColor0, flashColor1, flashColor2, glowColor, pink,
                 flashLightningColor, flashBurnColor0, flashBurnColor1, flashPoisonColor0,
                 flashPoisonColor1, burnDebuff, baseUpgradeCost, upgradeIncreasePerLevel,
                 upgradeCostPerLevel, meleeDamagePerUpgrade, meleeRangePerUpgrade,
                 rangedDamagePerUpgrade, speedPerUpgrade, rollSpeedPerUpgrade, hastePerUpgrade))

void Globals::onCreate() { instance = this; }

void Globals::onQuit() {
    logInfo("Quit game...");
    GameConfig::Save();
    logInfo("Save config and quit");
}

// While no Globals exists, no layer counts as solid.
bool Globals::IsLayerSolid(int layer) { return instance && instance->solidLayers.has(layer); }

SceneObject* Globals::GetBurnDebuff(int index) const {
    if (burnDebuff.empty()) return nullptr;
    // With three entries, 2 gives the third, while 3 and -1 give the first. The check above makes
    // sure that a first one exists.
    const bool known = index > 0 && index < int(burnDebuff.size());
    return burnDebuff[known ? std::size_t(index) : 0].get();
}
