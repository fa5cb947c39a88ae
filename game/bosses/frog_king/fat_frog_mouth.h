#pragma once
#include "game/actors/damageable_variants.h"

/// Where bombs find the fat frog's mouth: he swallows them while he sucks.
class FatFrogMouth : public DamageDiversion {
public:
    bool Swallow(DamageType type, Vec3 way) override;
};
