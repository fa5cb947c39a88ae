#pragma once
#include "game/ai/ai_brain.h"

class BaseKey;
class Bullet;
class CameraFocusObject;
class Collider;
class ParticleSystem;
class SoulEmerge;
class TemporaryParticles;

/// The yeti: a brawler in a round arena. She punches in threes, swipes at who stands beside her, leaps
/// on who runs, and after three leaps hops away and rolls from wall to wall. Hurt, she throws snow;
/// badly hurt, each of her blows brings ice down from above.
///
/// Her clips decide when a blow lands and what comes after it: assets/animators/yeti.json.
class Betty : public AI_Brain {
public:
    // --- Set by the scene
    Ref<SceneObject> roomCentre;    // on the floor of the arena
    float roomSize = 12;            // she hops as far from the centre; ice falls within it
    float roomSizeCollisions = 12;  // she never lands farther out
    Ref<BaseKey> musicKey;          // while it is locked, she starts the music
    bool active = false;            // she fights

    // --- Set by the template
    float timeBetweenMeleeAttacks = 0.5f, timeBetweenMeleeLastAttacks = 1;  // seconds after a punch
    float dashSpeed = 16;                                                   // of her roll
    Ref<SceneObject> leftHandT, rightHandT, rollingHitbox;
    Ref<SceneObject> impactPrefab, smallImpactPrefab, iciclePrefab;  // they do their own harm
    Ref<ParticleSystem> sparkParticles, rollerDustParticles;
    Curve jumpCurve;  // the way of a leap over its time
    Ref<Bullet> snowballPrefab;
    Ref<SceneObject> snowballBone;
    Ref<TemporaryParticles> shoutLines;
    Colour flashColor = Colour::white;  // of her end
    float flashFadeTime = 1;
    Ref<SoulEmerge> endingSoul;

    // --- How the fight goes
    Phase bossPhase = Phase::One;
    int attackCounter = 0;       // punches left of three
    int attackBlockCounter = 0;  // leaps left before she rolls
    int rollCount = 3;           // rolls left
    bool isInAir = false;        // then nothing touches her

    /// A lock tells that somebody has come.
    void DoActivateTrigger();
    void OnDeath();
    bool SetState(AIState newState) override;

    // --- Told by her clips
    void setInAir(bool on);
    void Anim_PunchDrop();
    void Anim_PunchSlam();
    void Anim_StartSlash();
    void Anim_SwipeStart(int hand);  // 1: the right one
    void Anim_ImpactSlash();
    void Anim_EndSlashSparks() { isSwiping = false; }
    void Anim_EndSlash() { SetState(BetweenPunches); }
    void Anim_PunchJump();
    void Anim_DoublePunchSlam();
    void Anim_DoublePunchEnd();
    void Anim_HopInAir();
    void Anim_HopLand();
    void Anim_JumpSpin();
    void Anim_SpinStartLand();
    void Anim_MegaDashCollideEnd();
    void Anim_EndAnger() { chooseAttack(); }
    void Anim_RoarShout();
    void Anim_RoarSlam();
    void Anim_RoarEnd() { SetState(AIState::DecideAttack); }
    void Anim_FistSlam(int hand);  // 1: the left one, 2: the right one, else both
    void Anim_SpawnSnowball();
    void Anim_ThrowSnowball();
    void bigImpact();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDisable() override;

    // --- Her own names for borrowed states
    static constexpr AIState Roar = AIState::PrepAttack, HopAway = AIState::BackStep,
                             Punch = AIState::Slam, BetweenPunches = AIState::Attack,
                             LeapAtPlayer = AIState::JumpSlam, HopToCentre = AIState::PrepDefend,
                             DrumOnFloor = AIState::Defend, CurlUp = AIState::MegaDashPrep,
                             Roll = AIState::MegaDash;

private:
    // From state to state
    void enter(AIState newState);
    void act();
    void chooseAttack();
    bool smashesFloor() const;
    void afterPunch();
    void startPunches();
    void doJumpSlam();
    void punch();
    void wait(AIState next, float seconds);

    // Where she is and where she goes
    bool isInFront() const;
    Vec3 onFloor(Vec3 place) const;
    Vec3 insideArena(Vec3 place) const;
    void aimLeap(Vec3 target, float longest);
    void fly();
    void startTurning(float speed, float seconds = 0);
    void stopTurning();
    void turn();

    // Her blows
    void roll();
    void crash();
    void strike(Vec3 place) const;
    void sweep();
    void land(const Ref<SceneObject>& impact, Vec3 place, float scale = 1) const;
    void spawnIcicle(int count) const;

    Ref<CameraFocusObject> camFocus;
    std::vector<Ref<Collider>> colliders;

    bool canTurn = false;
    float turnTimer = 0, turnSpeed = 0;  // seconds left, 0: until told; share of the way a second

    bool rightHand = false;  // throws the present punch
    bool didSwipe = false;   // it was no punch: the player stood beside her
    bool isSwiping = false, swipeSide = false;
    Vec3 leftHandPos{0}, rightHandPos{0};  // as they were last drawn
    int outOfRangeCount = 0;               // pauses in a row with nobody to punch

    Vec3 jumpStartPos{0}, jumpEndPos{0};
    float jumpTween = 0, jumpTime = 1;  // seconds from the one to the other
    Vec3 dashVector{0};

    int throwCount = 0;  // since her last leap
    Ref<Bullet> snowballBullet;
    float smashFloorTimer = 0;  // seconds until she may smash the floor again
    AIState waitNextState = AIState::DecideAttack;
};
