#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BaseKey;
class ChaserBullet;
class Collider;
class DamageableCharacter;
class Drawable;
class GrandmaBullet;
class GrandmaCamera;
class GrandmaFireDetector;
class HurlPot;
class LookAtSolver;
class ParticleSystem;
class SoulEmerge;
class SpringBone;

/// The grandmother: glides around her round room and throws pots, vanishes after each throw and comes
/// back on the other side. After four of them she spins across the room, turns into a pot herself, hops
/// after the player and becomes a cannon. Whoever sends fire into the cannon's mouth ends that.
///
/// Her clips say when a pot leaves her hand and what comes after it: assets/animators/grandma.json.
class GrandmaBoss : public AI_Brain {
public:
    static inline Ref<GrandmaBoss> instance;

    // --- Set by the scene: her room
    Ref<SceneObject> roomCentre;     // on the floor
    float roomRadius = 9;            // of the ring on which she glides
    std::vector<Vec3> dropPoints;    // where the ghosts of a volley come down, from the centre
    Ref<BaseKey> enterTrigger;       // the fight begins with it; none: at once
    Ref<BaseKey> dropBridgeTrigger;  // unlocked when the fight begins; may be none
    Ref<BaseKey> lockMusic;          // while it is unlocked, somebody else plays the music
    Ref<GrandmaCamera> grannyCam;    // follows her; may be none

    // --- Set by the template: how she moves
    float orbitSpeed = 20;  // degrees a second
    float accel = 0.1f;     // speed towards the ring, a step, for each unit away from it
    float maxSpeed = 10;
    Curve dashCurve, spiralCurve;  // over a dash: her way, and the turn of her shots
    Curve spinCurve;               // over the cannon's time: its three turns

    // --- Set by the template: what she throws and shoots
    Ref<SceneObject> potHand, potHandLeft;
    Ref<SceneObject> pot_explodePrefab, pot_MagicPrefab;  // each a HurlPot
    Ref<SceneObject> poofPrefab, poofPrefabGreen, poofPrefabTeleport;
    Ref<SceneObject> potSlamImpactPrefab;
    Ref<SceneObject> bulletPrefab;        // of the volley: a ChaserBullet or a HurlPot
    Ref<SceneObject> mageBulletPrefab;    // a GrandmaBullet
    Ref<ParticleSystem> bulletParticles;  // the trail of all shots of the cannon; may be none
    int maxBullets = 80;
    float timeBetweenShots = 0.3f;   // seconds, in a volley
    float angleBetweenBullets = 15;  // degrees that the cannon turns between two shots
    float spiralShotArc = 20;        // degrees between the pairs of a dash

    // --- Set by the template: her parts
    Ref<SceneObject> centreBone;       // where she vanishes
    Ref<SceneObject> potBone;          // the middle of the pot
    Ref<SceneObject> potExternalBone;  // its bottom; up is out of its mouth
    Vec3 potBoneoffset{0};             // from there to her, once she has become the pot
    Ref<Collider> potCollider, bodyCollider;
    Ref<GrandmaFireDetector> detector;  // in the mouth
    Ref<ParticleSystem> hairFire;
    std::vector<Ref<Drawable>> disableOnDead;  // gone when she has dissolved
    float decayTime = 3;                       // seconds for that
    Ref<SoulEmerge> soul;

    // --- How the fight goes
    int currentPhase = 0;  // 0 to 2, by her health
    int throwCounter = 0;  // since she was a pot
    bool cannonMode = false;

    bool SetState(AIState newState) override;
    void OnDeath();
    /// A ghost that goes with her.
    void AddChaser(ChaserBullet& shot);
    void SetOnFire();

    // --- Told by her clips
    void Anim_SpawnPotInHand();
    void Anim_PotAppearDouble();
    void Anim_ThrowPot();
    void Anim_DoubleThrow(int left);
    void Anim_Teleport();
    void Anim_ThrowTeleport() { Anim_Teleport(); }
    void Anim_TeleportFinish();
    void Anim_TeleportPoof();
    void Anim_SkirtReset();
    void Anim_IKOff() { targetLookIkWeight = 0; }
    void Anim_IKOn() { targetLookIkWeight = 1; }
    void Anim_FaceOut(int value) { faceFullyOut = value != 0; }
    void Anim_TransformIntoPot();
    void Anim_FinishedPotTransform();
    void Anim_Pot_FullTransform();
    void Anim_PotHop(int takesOff);
    void Anim_LandIntoPot();
    void Anim_HitShake(float strength);
    void Anim_HitboxBody(int value);
    void Anim_HitboxPot(int value);
    void Anim_TenseShoot() { tripleShot = true; }
    void Anim_CannonMode();
    void Anim_FireExplode();
    void Anim_StopHairFire();
    void Anim_DashPrepped();
    void Anim_FinishedDash();
    void Anim_FocusCentre() { takeYaw(); }
    void Anim_Visible(int value);
    void Anim_DeadPotDroppedBounce(float strength);
    void Anim_DeadPotDropped();

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDisable() override;
    void onDestroy() override;

    // --- Her own names for borrowed states
    static constexpr AIState ThrowPots = AIState::Patrol, GoToCentre = AIState::PrepTransform,
                             IntoPot = AIState::Transform, ChaseAsPot = AIState::PrepShoot,
                             AimCannon = AIState::Laser, Burn = AIState::Interrupt;

private:
    struct Hand {
        Ref<HurlPot> pot;
        bool isSpell = false;  // thrown at the room, not at the player
    };

    // From state to state
    void startFight();
    void enter();
    void enterDash();
    void readPhase();
    void decay(float time);
    void driftInDeath();

    // Her ways
    void turnToward(Vec3 point, float speed, float time);
    void takeYaw();
    void showYaw(float yaw);
    void orbit(float pace, float reach, float friction);
    Vec3 ringPoint(float reach) const;
    Vec3 randomRingPoint();
    void moveDash(float time);
    void shove();
    void chase();

    // Pots
    void spawnPot(Hand& hand, const Ref<SceneObject>& place, bool isMagic);
    void throwPot(Hand& hand);
    void countThrow();
    void holdPot(const Hand& hand, const Ref<SceneObject>& place);

    // Shots
    void fillPool();
    void volley(float time);
    void shootFromVolley();
    Vec3 nextDropPoint();
    void turnCannon(float time);
    void shootCannon();
    void shootSpiral();
    void shootLevel(Vec3 from, Vec3 way);

    void stiffenSkirt(bool stiff);
    void poof(const Ref<SceneObject>& place);

    // Her other parts
    Ref<AILookAtIK> ikControl;
    Ref<LookAtSolver> biped;
    Ref<SpringBone> skirt;
    std::vector<Ref<Drawable>> meshList;
    std::vector<Ref<Collider>> colliderList;
    Ref<DamageableCharacter> dmgChar;

    // On the ring; angles in degrees
    float radiusPosition = 0, radiusSine = 0;
    float angle = 180, angleSine = 0;  // her yaw, and how she sways about it
    float lookIkWeight = 1, targetLookIkWeight = 1;
    bool playedMusic = false;

    // The pots in her hands
    Hand right, left;
    std::vector<Ref<SceneObject>> potList;
    bool lastThrown = false;  // the last single one was to burst
    int doubleCounter = 0;    // double throws since she was a pot

    // The dash
    Vec3 dashStart{0}, dashPoint{0}, dashVector{0};
    float dashTween = 0, dashPushPower = 0;
    bool dashAnimPlaying = false;
    float spiralCounter = 0, spiralStartAngle = 0;

    // The volley
    std::vector<Ref<ChaserBullet>> chaserList;
    float shotTimer = 0;
    int shotCount = 0;
    std::size_t dropIndex = 0;
    bool tripleShot = false;  // may begin

    // The pot
    bool faceFullyOut = false, hopAir = false, chasing = false;
    std::vector<Ref<GrandmaBullet>> bulletList;
    std::size_t bulletIndex = 0;
    float cannonTween = 0, bulletAngle = 0, bAngleAcc = 0;
    bool didPlayShoot = false;

    // Her end
    float decayed = 0;  // 0 to 1
    bool deadDropDone = false, playedDeathDropSound = false;
};
