#pragma once
#include "engine/animation/moves.h"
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

    Moves moves{*this, [this] { breakOff(); }};

    bool SetState(AIState newState) override;
    void OnDeath();
    /// A ghost that goes with her.
    void AddChaser(ChaserBullet& shot);
    void SetOnFire();

    // --- Told by her clips; her moves wait for the others
    void Anim_ThrowTeleport() { SetState(AIState::TeleportIn); }
    void Anim_TeleportPoof();
    void Anim_SkirtReset();
    void Anim_IKOff() { targetLookIkWeight = 0; }
    void Anim_IKOn() { targetLookIkWeight = 1; }
    void Anim_TransformIntoPot();
    void Anim_PotHop(int takesOff);
    void Anim_HitShake(float strength);
    void Anim_HitboxBody(int value);
    void Anim_HitboxPot(int value);
    void Anim_FireExplode();
    void Anim_StopHairFire();
    void Anim_FocusCentre() { takeYaw(); }
    void Anim_Visible(int value);
    void Anim_DeadPotDroppedBounce(float strength);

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
    // What she does in each state, from its first step to its last
    Move moveOf(AIState newState);
    /// Her clip was cut off in the middle of a move.
    void breakOff();
    Move sleep();
    Move waitToVanish();
    Move vanish();
    Move stayAway();
    Move comeBack();
    Move throwPots();
    Move throwOne();
    Move throwTwo();
    Move volley();
    Move spinUp();
    Move dash();
    Move goToCentre();
    Move becomePot();
    Move hopAfterPlayer();
    Move shootAround();
    Move burn();
    Move die();

    void startFight();
    void readPhase();
    void dissolve(float share);
    void driftInDeath();

    // Her ways, a step each
    void turnToward(Vec3 point, float speed = 1);
    void takeYaw();
    void showYaw(float yaw);
    void orbit(float pace = 1, float reach = 1, float friction = 0.97f);
    void circlePlayer();
    Move glide(float seconds);
    Vec3 ringPoint(float reach) const;
    Vec3 randomRingPoint();
    void shove();

    // Pots
    void spawnPot(Ref<HurlPot>& hand, const Ref<SceneObject>& place, bool isMagic);
    void throwPot(Ref<HurlPot>& hand, bool atRoom);

    // Shots
    void fillPool();
    void shootGhost(int number);
    Vec3 nextDropPoint();
    void shootCannon();
    void shootPair(float yaw, float apart);
    void shootRing();
    void shootLevel(Vec3 from, Vec3 way);

    void stiffenSkirt(bool stiff);
    void poof(const Ref<SceneObject>& place);
    void leavePot();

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

    // Her pots
    Ref<HurlPot> right, left;  // in her hands
    std::vector<Ref<SceneObject>> potList;
    bool lastThrown = false;  // the last single one was to burst
    int doubleCounter = 0;    // double throws since she was a pot
    bool hopAir = false;      // as a pot she is in the air

    // Her dash pushes aside what is in its way
    Vec3 dashVector{0};
    float dashPushPower = 0;

    // Her shots
    std::vector<Ref<ChaserBullet>> chaserList;
    std::size_t dropIndex = 0;
    std::vector<Ref<GrandmaBullet>> bulletList;
    std::size_t bulletIndex = 0;

    bool playedDeathDropSound = false;
};
