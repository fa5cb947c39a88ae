#pragma once
#include "engine/animation/moves.h"
#include "engine/physics/physics.h"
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
/// Her clips decide when a blow lands: assets/animators/yeti.json.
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
    int rollCount = 0;           // rolls left
    bool isInAir = false;        // then nothing touches her

    Moves moves{*this, [this] { breakOff(); }};

    /// A lock tells that somebody has come.
    void DoActivateTrigger();
    void OnDeath();
    bool SetState(AIState newState) override;

    // --- Told by her clips; her moves wait for the others
    void setInAir(bool on);
    void Anim_RoarShout();
    void Anim_FistSlam(int hand);  // 1: the left one, 2: the right one, else both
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
    // What she does in each state, from its first step to its last
    Move moveOf(AIState newState);
    /// Her clip was cut off in the middle of a move.
    void breakOff();
    Move decide();
    Move punch();
    Move slam();
    Move swipe(bool right);
    Move betweenPunches();
    Move leapAtPlayer();
    Move hopAway();
    Move hopToCentre();
    Move hopTo(Vec3 place, float longest, float speed);
    Move curlUp();
    Move roll();
    Move crash();
    Move catchBreath();
    Move roar();
    Move drum();
    Move throwSnow();

    // What comes next
    void chooseAttack();
    void afterPunch();
    void startPunches();
    void doJumpSlam();

    // Where she is and where she goes
    bool isInFront() const;
    bool isWallAhead() const;
    Vec3 centre() const;
    Vec3 onFloor(Vec3 place) const;
    Vec3 insideArena(Vec3 place) const;
    void aimLeap(Vec3 target, float longest);
    void fly();
    void turnToPlayer(float speed);
    Move aimUntil(std::string_view call, float speed, float seconds = physics::endless);

    // Her blows
    void strike(Vec3 place) const;
    void scrape(bool right) const;
    void land(const Ref<SceneObject>& impact, Vec3 place, float scale = 1) const;
    void spawnIcicle(int count) const;

    Ref<CameraFocusObject> camFocus;
    std::vector<Ref<Collider>> colliders;

    bool rightHand = false;                // throws the present punch
    bool didSwipe = false;                 // it was no punch: the player stood beside her
    Vec3 leftHandPos{0}, rightHandPos{0};  // as they were last drawn
    int outOfRangeCount = 0;               // pauses in a row with nobody to punch

    Vec3 jumpStartPos{0}, jumpEndPos{0};
    float jumpTween = 0, jumpTime = 1;  // seconds from the one to the other
    Vec3 dashVector{0};                 // of her roll

    int throwCount = 0;         // since her last leap
    float smashFloorTimer = 0;  // seconds until she may smash the floor again
};
