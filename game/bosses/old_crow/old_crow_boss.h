#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BaseKey;
class CameraFocusObject;
class CrowDashLine;
class OldCrowEgg;
class ParticleSystem;
class TemporaryParticles;
struct Collision;

/// The old crow: leaps out of sight and lands on the player, dashes along the ground up to three
/// times in a row, and draws chains across the arena along which he then shoots. Badly hurt, he lays
/// an egg that draws the player in, and his screams release flocks of paper crows.
///
/// His clips say when: assets/animators/old_crow.json. His arena is flat.
class OldCrowBoss : public AI_Brain {
public:
    // --- Set by the scene
    Ref<BaseKey> skipScreamKey;  // while it is locked, he begins with a scream and the music

    // --- Set by the template
    Ref<SceneObject> eggPrefab, spermAddPrefab, tinyCrowPrefab;
    Ref<SceneObject> eggSpawnBone;  // in his beak
    Ref<ParticleSystem> turnParticles;
    Ref<TemporaryParticles> screamParticles;  // may be none
    Ref<SceneObject> particleTracker;         // marks the place where he comes back
    Ref<SceneObject> landingSign;             // on the ground below him while he is in the air
    Ref<CameraFocusObject> camFocus;
    float camStrength = 0.7f;
    Curve camTweenCurve;
    float timeBetweenCrows = 0.06f;  // seconds
    Colour flashColor;
    float flashFadeTime = 0.1f;

    float dashBuildTime = 1;  // seconds until a dash is at its full speed
    float skidTime = 0.8f;
    float skidSpeed = 0.2f;  // units a step
    Curve rotationSpeedCurve;

    float maxJumpTime = 1.2f, maxFallTime = 0.4f;  // seconds
    float maxJumpHeight = 24;
    Curve jumpHeightCurve, jumpHomingCurve, jumpHomingCurveLong;
    Curve fallHeightCurve, fallHomingCurve;

    std::vector<Ref<SceneObject>> megaDashData;  // patterns: their children are the lines
    Ref<CrowDashLine> dashAtPlayerLine;
    float maxMegaDashTime = 0.6f;  // seconds for each line

    // --- How the fight goes
    int dashCount = 0;      // in this run
    int screamCount = 0;    // landings until he screams again
    int fashDashChain = 0;  // dashes at the player that still follow
    int tinyCrowCounter = 0;
    Ref<OldCrowEgg> egg;

    bool SetState(AIState newState) override;
    void GetHit();
    void OnDeath();
    /// One of his paper crows is gone.
    void KillTinyCrow();

    // --- Told by his clips
    void Anim_StartScream();
    void Anim_EndScream() { screaming = false; }
    void Anim_StartScreamCrow();
    void Anim_EndScreamCrow();
    void Anim_Dashing(int /*value*/) { SetState(AIState::Dash); }
    void Anim_StartJump() { SetState(AIState::Jump); }
    void Anim_LandSlam();
    void Anim_LaunchEgg();
    void Anim_Turning();
    void Anim_TurnParticles() { turningEmit = true; }
    void Anim_EndTurn() { turningEmit = false; }
    void Anim_Bound() { emitDust(1); }
    void endEgg() { SetState(AIState::PrepJump); }
    void endPlayerDash1();
    void endPlayerDashMulti() { SetState(AIState::PrepJump); }

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;
    void onDestroy() override;
    void onCollisionEnter(const Collision& collision) override;

    // --- His own names for borrowed states
    static constexpr AIState LayEgg = AIState::PrepBirthChild,
                             SendPaperCrows = AIState::SpawnMinion;

private:
    // From state to state
    void enter(AIState newState);
    void act();
    void endDashRun();
    void layEgg();
    void leaveArena();
    void lookAtPlayer(float time);
    void pullCamera(float time);
    Vec3 groundBelow() const;

    // On the ground
    void dash();
    void skid();
    void quickTurn(float time);
    void trackDirection();
    void turnTo(Vec3 way, float share);
    void turnInFrame(Vec3 way, float share, float time);

    // In the air
    void rise(float time);
    void fall(float time);
    void fly(float height, Vec3 target, float homing);

    // Along the chains
    void choosePattern();
    void aimAtPlayer();
    void drawLines();
    void startLines();
    void followLine(float time);
    void endMegaDash();
    void hitOnTheWay();
    CrowDashLine* currentLine() const;
    bool isMegaDashing() const;

    void scream();
    void releasePaperCrows();
    void hurt(Damageable& player) const;
    void emitDust(int count) const;

    Ref<AILookAtIK> lookIk;
    Vec3 direction{0};  // of his latest steps
    Vec3 oldPos{0};
    bool playerInFront = false;  // he moves towards the player
    float ikWeight = 0, camTween = 1;

    float dashTimer = 0;  // seconds until it is at its full speed
    float slowDown = 0;   // of a skid, 0 to 1
    bool turning = false, turningEmit = false;
    float startAngle = 0, endAngle = 0, turnTimer = 0;

    Vec3 jumpStartPos{0}, jumpEndPos{0};
    float jumpTween = 0;
    bool longRange = false, doneSlamAnim = false, jumpSlam = false;

    std::vector<Ref<CrowDashLine>> dashLineData;  // of this mega dash, in their order
    std::size_t currentMegaDashLineIndex = 0, genLine = 0;
    float megaDashTimer = 0;
    bool singleDash = false, justDidMegaDash = false, justLaidEgg = false;

    bool screaming = false, doScreamMusic = false, miniScream = false;
    bool spawnCrows = false;
    float crowTimer = 0;
    float deathTimer = 0;
    bool protectsPlayer = false;
};
