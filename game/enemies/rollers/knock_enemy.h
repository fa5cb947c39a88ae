#pragma once
#include "game/actors/damageable_character.h"

class AI_Roller;

/// A roller in its shell can't be hurt: a blow sends it where the player steers.
class KnockEnemy : public DamageableCharacter {
public:
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;

private:
    void activateInvulFrames(DamageType type);

    Ref<AI_Roller> roller;
};
