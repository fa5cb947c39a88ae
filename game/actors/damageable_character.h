#pragma once
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"

class Body;
class CharacterKnockBack;
class CharacterMovementControl;
class ParticleSystem;
class Shine;
class UIEnergyBar;

/// Whoever lives, and most of what breaks. A hit costs health, flashes in the colours of its kind,
/// pushes and cracks; the last one puts a corpse in the character's place.
class DamageableCharacter : public Damageable {
public:
    // --- Set by the scene: hits
    float maxInvulTime = 0.1f;           // seconds after a hit
    std::vector<Ref<Drawable>> mesh;     // flashes and cracks
    int maxFlashes = 5;                  // 1: one for an explosion, five for lightning
    Colour flashColor;                   // an own one, when it isn't see-through
    float flashIntensity = 1;            // of the colours of ordinary hits
    float electricScale = 0.07f;         // of the pattern of lightning
    Curve crackAppearanceCurve;          // from the share of lost health to the look
    float maxCrackTime = 0.5f;           // seconds in which the cracks of a hit stand out
    float crackFluxPower = 0.25f;        // by how much
    Ref<ParticleSystem> decayParticles;  // more of them, the more cracks there are
    Ref<UIEnergyBar> healthBar;
    Ref<SceneObject> bloodVoumePrefab;
    Vec3 bloodVolumeSpawnOffset{0};
    float bloodVolumeScaleModifier = 1;
    float characterDiameter = 0;  // blood comes out on the other side

    // --- Set by the scene: the end
    std::vector<Ref<Component>> decativateOnDeath;
    bool deactivateObjectOnDeath = false;  // ends the object at once
    Ref<SceneObject> deathPrefab;          // belongs to the character from then on
    Ref<SceneObject> dropPrefab;
    Ref<SceneObject> ragDollPrefab;  // the corpse; none: the character stays as his own
    float drownTween = 2;            // units a second; eases to 1
    float drownDelay = 0;            // seconds before he sinks

    // --- How he is
    DamageType currentDamageType = DamageType::Standard;  // of the latest hit
    Ref<Body> body;
    Ref<CharacterKnockBack> knockBack;
    Ref<CharacterMovementControl> control;
    Ref<Shine> shineScript;
    int flashCount = 0;  // looks still to come
    bool calledDie = false;
    float drownTimer = 0;  // seconds until he is gone

    // --- Operations
    bool ReceiveDamage(const Hit& hit) override;
    bool FeelsElements() const override { return true; }
    /// Lets the next hit through; for those who hurt whoever stands in them.
    void RemoveInvul();
    /// As if he had been hit once more by what hit him last. Fire flashes three times.
    void ForceFlash(int count, DamageType type);
    void flash(float time, int flashes);
    /// Ends a flash at once.
    void resetFlash();
    void ResetBaseMaterial();
    void ResetMaterialMesh(int index);
    /// 0 to 1.
    void SetCrackAmount(float c) { setCrackAmount(c); }
    /// As many cracks as he has lost health.
    void updateCracksPropBlock();
    void ResetCracks() override;
    void applyHealthChange(float value) override;
    /// From the character's position.
    Vec3 GetCentrePoint() const override;
    void DieWithRagDoll();
    void SetDrownTween(float speed) { drownTween = speed; }
    void SetDrownDelay(float seconds) { drownDelay = seconds; }

    // --- What others replace
    virtual void setCrackAmount(float c);
    virtual void updateCracks();
    virtual void handleNoHealth(Vec3 hitPos, Vec3 dir, Vec3 originPos);
    virtual void Die();
    virtual void onDeathActions();
    virtual void updateCorpse() { updateDead(); }  // each frame, once he has stopped flashing
    virtual void updateDead() {}
    virtual void startDrown();
    virtual void updateDrown();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

protected:
    /// For who leaves no corpse.
    void keepSoulOf(const Ref<SceneObject>& corpse);
    /// Remembers what he looks like without a flash.
    void initMeshes();

private:
    struct FlashLook {
        Colour colour;
        Colour second;  // of the pattern of lightning
        bool isElectric = false;
    };
    FlashLook firstLook() const;
    FlashLook nextLook() const;
    void show(const FlashLook& look);
    void flashFor(DamageType type);
    void feelHit(Vec3 hitPos, Vec3 dir, DamageType type);
    void bleed(Vec3 at, Vec3 dir, float scale) const;
    void spawnRagDoll(Vec3 speed);
    void handOver(SceneObject& ragdoll);
    float lostHealth() const { return 1 - currentHealth / maxHealth; }

    std::vector<MaterialList> baseMaterial;  // as `mesh`
    Material flashInstance, electricInstance;
    float flashTimer = 0, maxFlashTime = 0;
    bool flashState = false;    // which of the two looks comes next
    bool doneOneFlash = false;  // the first one has been seen
    float crackTimer = 0;
    float justRemovedInvul = 0;
    float deathFriction = 0.9f;  // of a corpse that slides, a step
    bool doneInit = false;
};
