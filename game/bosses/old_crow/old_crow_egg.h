#pragma once
#include "game/actors/damageable.h"

class MeshRenderer;
class OldCrowBoss;
class ParticleSystem;
class SpawnEffect;

/// The old crow's egg. Where it lands it draws the player to itself for a while; any hit breaks it.
class OldCrowEgg : public Damageable {
public:
    // --- Set by the template
    Curve elevationCurve;  // of its height, over the flight
    float timeInAir = 1;   // seconds
    float maxHeight = 8;
    Ref<SceneObject> magicEffectPrefab;  // on the floor, as long as it pulls
    Ref<SceneObject> explosionPrefab;    // where it lands, and when it breaks
    float gravityStrength = 0.6f;        // a tenth of it is the way in a step
    float maxChargeTime = 1.5f;  // seconds until it pulls with all its strength, and of its end
    float sustainTime = 4;       // seconds between

    bool inAir = false, thrown = false;
    float currentStrength = 0;

    void SetMaster(OldCrowBoss* m);
    void ThrowAt(Vec3 target);
    bool ReceiveDamage(const Hit& hit) override;
    virtual void land();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void fly(float time);
    void growCircle(float time);
    void showCircle();
    void pull();
    void feedParticles(bool grow);

    Ref<OldCrowBoss> master;
    bool hasMaster = false;
    Ref<MeshRenderer> eggRender;
    float tween = 0;  // of the flight
    Vec3 startPos{0}, endPos{0}, oldPos{0};
    Vec3 scale{1};
    float landedTimer = 0;  // seconds until it begins to pull
    int landingInvulFrames = 0;
    float chargeTimer = 0;

    Ref<SceneObject> circle;
    Ref<SpawnEffect> magic;
    Ref<ParticleSystem> magicParticles;
    float floorEffectScale = 0, particleNum = 0;
};
