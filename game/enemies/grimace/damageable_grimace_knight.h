#pragma once
#include "game/actors/damageable_variants.h"

class AI_GrimaceKnight;
class GrimaceShield;

/// Hurt only from the front, and there not while his shields are closed: they wear down instead, break
/// open when they have taken too much, and mend when nobody strikes them.
class DamageableGrimaceKnight : public DamageSingle {
public:
    // --- Set by the template
    float maxShieldStamina = 2.5f;                    // damage that they take
    float recoverTime = 5;                            // seconds in which they mend
    std::vector<Ref<Drawable>> meshes, shieldMeshes;  // which crack: his own, and the shields'

    float shieldStamina = 0;      // damage that they have taken
    float recoverPauseTimer = 0;  // seconds until they begin to mend

    bool ReceiveDamage(const Hit& hit) override;
    void setCrackAmount(float c) override;
    void Die() override;

    void onStart() override;
    void onFrame() override;

private:
    bool isOpenTo(Vec3 originPos, DamageType type) const;
    void wearDown(float dmg);

    Ref<AI_GrimaceKnight> knight;
    Ref<GrimaceShield> shields;
};

/// The shields themselves: a hit that doesn't break them at once does no harm, and sends rubble flying.
class GrimaceShield : public DamageableCharacter {
public:
    void EmitRubble();
    bool ReceiveDamage(const Hit& hit) override;

    void onStart() override;

private:
    Ref<ParticleSystem> shieldRubble;
};
