/*
 * Makes both percentages equal before updating, so nothing is left to catch up.
 */
#include "game/bosses/lord_of_walls/boss_weapon_hp_bar.h"

COMPONENT(BossWeaponHPBar, UIBossHealthBar)

void BossWeaponHPBar::ForcePercent(float percent) {
    currentPercent = oldPercent = percent;
    onFrame();
}
