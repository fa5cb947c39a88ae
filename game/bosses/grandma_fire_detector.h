#pragma once
#include "game/actors/damageable.h"

/// The opening of the grandmother's pot, as fireballs know it.
class GrandmaFireDetector : public Damageable {
public:
    /// Out of the opening.
    virtual Vec3 GetNormal() const = 0;
    virtual void FireInTheHole() = 0;
};
