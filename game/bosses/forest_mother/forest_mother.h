#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BaseKey;
class CameraFocusObject;
class Cutscene;
class DamageableVine;
class FlowerBase;
class ParticleSystem;

/// The forest mother: a giant flower on four vines. She beats the ground with them in pairs, sweeps
/// it while she turns, and rolls from wall to wall. Then she stands up and throws spores, until two
/// of her vines are broken: she falls, and all begins anew.
///
/// Her clips decide when a vine lands and what comes after it: assets/animators/forest_mother.json.
class ForestMother : public AI_Brain {
public:
    // --- Set by the scene
    Ref<SceneObject> centre;      // of her arena
    Ref<BaseKey> musicStarted;    // while it is locked or missing, the fight starts the music
    Ref<Cutscene> deathCutscene;  // off until then
    Ref<SceneObject> endDoor;     // there once she is beaten; may be none

    // --- Set by the template
    Ref<SceneObject> upperRoot;                      // turns to the player
    Ref<SceneObject> shootBone;                      // where the spores leave her
    std::vector<Ref<ParticleSystem>> baseParticles;  // dust
    std::vector<Ref<DamageableVine>> vines;          // 0 and 3 strike together, and 1 and 2
    Ref<SceneObject> sporePrefab;                    // a HurlPot
    float timeBetweenSlams = 0.5f;                   // seconds
    int maxSlams = 8;                                // in a row
    float timeBetweenShots = 2;                      // seconds

    float GetCurrentHealthPercent() const;

    bool SetState(AIState newState) override;
    void OnDeath();

    // --- Told by her vines
    void VineBroke(bool right);
    void VineDidDamage();

    // --- Told by her clips, through ForestMotherAnimReceiver
    void StartSlamDamage();
    void EndSlamDamage();
    void VineSlamImpact();
    void AllVinesSlamImpact();
    void VinesDown(bool down);
    void OffFloor();
    void ShootSpore();
    void Land();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onDisable() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

    // --- Her own names for borrowed states
    static constexpr AIState VineSlams = AIState::SlamLeft, EndVineSlams = AIState::SlamRight,
                             SlowSpin = AIState::JumpSlam, ReturnToCentre = AIState::PrepAttack,
                             Settle = AIState::BackStep, ThrowSpores = AIState::Defend;

private:
    // From state to state
    void enter(AIState newState);
    void act();
    void lookForPlayer();
    void engage();
    void pullCamera();
    void acceptHits(bool on);
    void leaveArena();

    // Her attacks
    void slam();
    void endVolley();
    void startSlowSpin();
    void spinSlowly();
    void stopSlowSpin();
    void prepareDash();
    void dash();
    void bump(const Collision& collision);
    void bounceOffWall();
    void returnToCentre();
    void settle();
    void throwSpores();
    Vec3 sporeTarget() const;

    void emitDust(int count) const;
    void setVinesDamage(bool on) const;

    Ref<AILookAtIK> ikLook;
    Ref<FlowerBase> flowerBase;
    Ref<CameraFocusObject> camFocus;
    Ref<Collider> mainCollider;
    Ref<BaseKey> engageKey;  // on her own object

    Vec3 pDeathPoint{0};  // the same as she died
    Vec3 shootPos{0};
    float angle = 0;  // the yaw of `upperRoot`
    bool deactivateThis = false;

    int slamCount = 0;
    int bigSlamCount = 0;        // volleys since the last dash
    bool slamAlt = false;        // which pair strikes
    bool slamAltVisual = false;  // which pair raises dust
    float slamTimer = 0;         // until the next impact or shot counts

    bool vinesDown = false;     // they lie on the ground
    bool startedVines = false;  // and are about to sweep it
    float vineTimer = 0;        // until they do
    float vineTimer2 = 0;       // seconds for which they have, at full speed
    float oldAccelTime = 0;
    float stopRotateTimer = 0;

    Vec3 dashVector{0};
    bool lessThanHalfHP = false;
    int hitWallCount = 0;
    float hitWallTimer = 0;

    bool vineBroken = false;  // one of them, while she stands on them
};
