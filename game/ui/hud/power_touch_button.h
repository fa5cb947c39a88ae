#pragma once
#include "engine/engine.h"

/// On the on-screen button of a power: it is there once the player has that power and another one
/// to choose from, and lights up while the power is in his hand.
class PowerTouchButton : public Component {
public:
    // Set by the scene.
    int direction = 0;  // as WeaponSwitcher counts
    float restingAlpha = 0.5f;

    void onFrame() override;
};
