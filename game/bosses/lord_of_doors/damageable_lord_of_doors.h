#pragma once
#include "game/actors/damageable_character.h"

class LodBrain;
class LodSpaghetti;

/// The lord of doors' health, in each of his forms. It never falls below its floor, so he can't die:
/// there a phase of the fight ends, once. The less he has, the more the cracks in him glow.
class DamageableLordOfDoors : public DamageableCharacter {
public:
    // --- Set by the scene
    float startHp = 40;              // at the start; `maxHealth` may be more
    float lowHpThreshold = 0;        // the floor
    Ref<LodBrain> bossScript;        // told that the phase has ended; may be none
    bool isGauntlet = true;          // which is also heard then
    Ref<LodSpaghetti> lodSpaghetti;  // wears his cracks, too; may be none
    Curve glowCurve;                 // of the cracks, by the share of his health

    bool didLoadNextPhase = false;

    bool ReceiveDamage(const Hit& hit) override;
    /// Whatever takes his place looks like him.
    void ApplyCracksExternal(SceneObject& form);
    /// Each frame, from a form whose lord is off.
    void ExternalUpdate();
    void setCrackAmount(float) override {}  // instead of the base's look: his cracks glow
    void handleNoHealth(Vec3 hitPos, Vec3 dir, Vec3 originPos) override;  // instead of his death

    void onStart() override;
    void onFrame() override;

private:
    void endPhase();
    void showCracks();
    void showCracks(Drawable& on, float amount) const;
    float crackGlow(float health) const;

    float pulseRadius = 0;  // of the ring of light that runs through the cracks
    float dmgPulse = 0;     // seconds in which a hit dims them
};
