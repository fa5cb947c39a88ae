#pragma once
#include "game/actors/damageable.h"

class _Enchant;

/// The ring of a slam: for a moment it hurts who stands in its sphere collider, the player alone or
/// everybody.
class SlamImpact : public Component {
public:
    // Set by the template, or by whoever makes it.
    float maxTime = 0.1f;  // seconds
    bool playerOnly = true;
    Damageable::DamageType damageType = Damageable::DamageType::Explosion;
    Ref<_Enchant> enchant;

    /// Once and at once, everybody but the player.
    void AoeDamageCast(float damage, float poiseDamage);

    void onStep() override;

protected:
    float radius() const;  // of its collider; 0 without one

private:
    void hurtPlayer();
};
