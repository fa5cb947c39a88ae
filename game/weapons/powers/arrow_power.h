#pragma once
#include "engine/engine.h"

/// A ranged power in the player's other hand.
class _ArrowPower : public Component {
public:
    virtual bool IsCharging() const = 0;
    /// The hookshot moves him.
    virtual bool IsPullingPlayer() const { return false; }
    virtual void CheckUpgrades() {}
    virtual void Cancel() = 0;
    virtual void SetColor(Colour c) = 0;
    virtual Colour GetColor() const = 0;
};
