#pragma once
#include "engine/animation/moves.h"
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
    Ref<TemporaryParticles> screamParticles;
    Ref<SceneObject> particleTracker;  // marks the place where he comes back
    Ref<SceneObject> landingSign;      // on the ground below him while he is in the air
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

    Moves moves{*this, [this] { breakOff(); }};
    bool SetState(AIState newState) override;
    void GetHit();
    void OnDeath();
    /// One of his paper crows is gone.
    void KillTinyCrow();

    // --- Told by his clips; his moves wait for the others
    void Anim_StartScream();
    void Anim_EndScream() { screaming = false; }
    void Anim_StartScreamCrow();
    void Anim_EndScreamCrow();
    void Anim_Bound() { emitDust(1); }
    void endEgg() { SetState(AIState::PrepJump); }
    void endPlayerDash1();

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
    /// The next part of the same move.
    bool enter(AIState newState);
    Move moveOf(AIState newState);
    /// His clip was cut off in the middle of a move.
    void breakOff();
    bool isFlying() const;
    bool isMegaDashing() const;
    void lookAtPlayer(float time);
    void pullCamera(float time);
    Vec3 groundBelow() const;
    void turnTo(Vec3 way, float share);
    void turnGradually(Vec3 way, float share);

    // --- His moves
    Move leap();
    Move fallOn(Vec3 target);
    void land();
    void fly(Vec3 place, float height);

    Move dash();
    void trackDirection();
    Move turn();
    void skid(float& slowDown);
    void endDashRun();

    Move layEgg();
    void throwEgg();

    Move megaDash();
    std::vector<Ref<CrowDashLine>> randomPattern() const;
    std::vector<Ref<CrowDashLine>> lineThroughPlayer() const;
    Move drawLines(float leastTime);
    Move shootAlongLines();
    void hitBetween(Vec3 from, Vec3 to) const;
    void comeBackElsewhere();

    Move scream(const char* how);
    Move screamAfterTurn();
    Move screamToTheEnd();
    void shakeAll();
    void releasePaperCrows();

    void comeBackToFloor();
    Move leaveArena();

    void hurt(Damageable& player) const;
    void emitDust(int count) const;

    Ref<AILookAtIK> lookIk;
    Vec3 direction{0};  // of his latest steps
    Vec3 oldPos{0};
    bool playerInFront = false;  // he moves towards the player
    float ikWeight = 0, camTween = 1;

    std::vector<Ref<CrowDashLine>> dashLineData;  // of this mega dash, in their order
    bool singleDash = false, justDidMegaDash = false;

    bool screaming = false, doScreamMusic = false, miniScream = false;
    bool spawnCrows = false;
    float crowTimer = 0;
    bool protectsPlayer = false;
};
