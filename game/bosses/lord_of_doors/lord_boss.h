#pragma once
#include "game/bosses/lord_of_doors/lord_brain.h"

class CameraRailRotation;
class MegaSphere;
class ParticleSystem;
class ShooterDoor;

/// The lord of doors in his first fights. He leaps from place to place, and doors that appear around
/// him hurl pots; each third leap takes him out of sight, and he comes back with a volley of bulls or
/// down on the player. Hurt enough, he snaps the way on open and leaves. In his last stand he fights
/// with his fists instead.
///
/// His clips say when a blow lands and what comes after it: assets/animators/lord_of_doors.json.
class LodBoss : public LodBrain {
public:
    // --- Set by the scene
    /// 5: with his fists. 1: leaps, slams who is close, and calls two doors at a time. Others: leaps.
    /// From 0 and 1 he flees when he is hurt.
    int fightPhase = 0;
    Ref<SceneObject> floorRoot;      // the height of the floor, and where his shadow sets out
    Ref<SceneObject> safeTransform;  // where he comes back
    bool floatingSafePoint = false;  // he stays in the air there, and calls the bulls
    std::vector<Ref<ShooterDoor>> shooterDoors, missileDoors;
    std::vector<Ref<SceneObject>> shooterDoorPositions;  // at least two
    Ref<CameraRailRotation> camFocus;
    Ref<MegaSphere> megaSphere;
    Ref<SceneObject> slamTarget;  // shows where he will come down

    // --- Set by his template
    Ref<ParticleSystem> snapParticles;
    float attackRange = 12;
    Curve jumpXZCurve, jumpYCurve;
    float jumpHeight = 15;
    float jumpTime = 2;  // seconds

    bool SetState(AIState newState) override;
    void NextPhase() override;

    // --- Told by his clips. A hand is 0 for the left one, 1 for the right one, 2 for both.
    void Anim_SetIK(bool on);
    void Anim_FingerSnap();
    void Anim_StartSpaghetti() { SetState(FlyOff); }
    void Anim_FingerBang() { fireBulls = true; }
    void Anim_FingerBangBig();
    void Anim_Clap();
    void Anim_SlamImpact(int hand) { slam(hand); }
    void Anim_SwipeImpact();
    void Anim_DecideFollowUp(int hand);
    void Anim_Jump();
    void Anim_EndMeleeChain();
    void Anim_SpawnShooterDoor();
    void Anim_SnapToJump() { SetState(AIState::Jump); }
    void Anim_TriggerShooterDoor();
    void Anim_SpawnMissileDoor();
    void Anim_EndMissile() { SetState(AIState::Idle); }
    void Anim_TeleportOut();
    void Anim_AoeSlam();
    void Anim_EndAoeSlam();
    void Anim_MegaAoeCharge();
    void Anim_MegaAoeRelease();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

    // --- His own names for borrowed states
    static constexpr AIState CallDoor = AIState::PrepJump, ShootMissiles = AIState::Scream,
                             DropOnPlayer = AIState::MegaDashAtPlayer,
                             CallBulls = AIState::SpawnMinion, Hover = AIState::TeleportEnd,
                             FlyOff = AIState::Teleport;

private:
    // From state to state
    void enter(AIState newState);
    void act();
    void decide();
    void decideLastStand();
    void startSnap();
    void land();

    // Leaps
    void prepareJump();
    void jump();
    void spawnShooterDoor();
    void fireShooterDoors();

    // Out of sight and back
    void rise(float time);
    void comeBack();
    void hover();
    void callAndReleaseBulls();
    void dropOnPlayer();
    void hitFloor();
    void fade();

    // Leaps
    Vec3 jumpStart{0}, jumpEnd{0};
    Quat startRot = noTurn, endRot = noTurn;
    float jumpTween = 0;  // from 0 to 1
    float lastY = 0;
    bool drop = false;       // he is on the way down
    bool shotFired = false;  // the doors have been fired
    int jumpCounter = 0;     // since he was last away
    bool prepJump = false;   // the doors have been called
    int shooterDoorIndex = 0;
    std::vector<Ref<ShooterDoor>> currentShooterDoors;  // there, and not fired yet
    Ref<SceneObject> lastShooterPos;

    // Out of sight and back
    bool visible = true;
    float fadeValue = 1;    // what is to be seen of him
    float teleporting = 0;  // seconds for which he still rises
    Vec3 teleportStart{0};
    bool teleportOut = false;
    float dropSpeed = 0, teleportInTween = 0;
    bool bullsSpawning = false;
    bool megaSlam = false;  // he falls
    Vec3 slamTargetPos{0};

    bool canAoeSlam = false;
    int melee_count = 1;  // chains until his next special move
    bool firedMissiles = false;
};
