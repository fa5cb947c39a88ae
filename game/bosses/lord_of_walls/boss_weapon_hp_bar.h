#pragma once
#include "game/ui/hud/ui_boss_health_bar.h"

/// A boss's health once he wields it: the bar in his hand.
class BossWeaponHPBar : public UIBossHealthBar {
public:
    /// At once, with no strip that follows.
    void ForcePercent(float percent);

    void onCreate() override {}  // instead of the base's: it isn't the one on the display
};
