#pragma once
#include "engine/animation/moves.h"
#include "game/ai/ai_brain.h"
#include "game/bosses/redeemer/redeemer_missile.h"

class BoxCollider;
class CameraFocusObject;
class CharacterMoveRootAnim;
class Drawable;
class LineRenderer;
class ParticleSystem;
class SilenceEffect;
class SilentFireball;
class SlashRing;
class SphereCollider;
class UpgraderSoul;
struct Collision;

/// A silent servant: fights with a tuning fork as large as a man, and with the player's own powers.
/// Which of them he has, a level says; or he gains them as he loses health. A blow with the fork slows
/// the player until he breaks free. Out of the dead one comes a soul that betters one of the player's
/// powers.
///
/// His clips decide when a blow lands and what comes after it: assets/animators/silent_servant.json.
class AI_SilentServant : public AI_Brain {
public:
    // --- Set by the scene
    bool hasAllPowers = false;  // has none at first
    bool hasBombs = false, hasFire = false, hasHookshot = false;
    Colour mainColor = Colour::white;  // of what he does to the picture
    Ref<SceneObject> midPos;           // the middle of his arena
    std::vector<Ref<SceneObject>> hookshotPosts;
    Ref<SceneObject> invisibleWalls;  // of the arena; off while he pulls himself. May be none
    Ref<UpgraderSoul> upgradeSoul;    // off until he falls

    // --- Set by the template
    Ref<SceneObject> bombSpawnTransform;  // the hand that throws
    Ref<SceneObject> fireballPrefab, silenceEffectPrefab;
    Ref<RedeemerMissile> missilePrefab;
    Ref<SceneObject> slamImpactPrefab, slamImpactTunedPrefab, weaponImpactPos;
    Ref<ParticleSystem> headFireParticles;
    std::vector<Ref<SphereCollider>> slashColliders;  // how far his round blow reaches
    Ref<BoxCollider> thrustCollider;
    std::vector<Ref<Drawable>> glowRenderers;  // dissolve after his death
    Ref<SlashRing> slashSlam, slash180, slashThrust;
    Curve fadeCurve;
    LayerMask homingLayer;  // of the posts
    float attackRange = 10;
    int maxMissileCount = 24;
    float timeBetweenMissiles = 0.15f;  // seconds

    // --- How the fight goes
    int maxFireballCount = 1;
    int maxShotDashes = 3;    // pulls in a row
    float dashSpeed = 10;     // units a second, of a pull
    float fireballAngle = 0;  // of all that circle him
    std::vector<Ref<SilentFireball>> theFireballs;
    Ref<SilenceEffect> silenceEffect;
    int missileCount = 0, hookshotCharges = 0;
    // Seconds until he may do it again
    float missileCooldown = 0, hookshotCooldown = 5, tuningCooldown = 8, jumpCooldown = 0;

    Moves moves{*this, [this] { breakOff(); }};

    bool SetState(AIState newState) override;
    void OnDeath();

    // --- Told by his clips; his moves wait for the others
    void Anim_ShootBomb();
    void Anim_Lock() { animLocked = true; }
    void Anim_UnLock() { animLocked = false; }
    void Anim_LockInDash() {}
    void Anim_TuningSlamImpact();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onDisable() override;
    void onCollisionEnter(const Collision& collision) override;

    // --- His own names for borrowed states
    static constexpr AIState Spin = AIState::Slash, Thrust = AIState::SlamLeft,
                             Tune = AIState::Interrupt, Volley = AIState::Throw,
                             AimHookshot = AIState::PrepDash, PullToPost = AIState::Dash,
                             ThrowFire = AIState::BirthChild, AfterPull = AIState::Teleport;

private:
    // What he does in each state, from its first step to its last
    Move moveOf(AIState newState);
    /// His clip was cut off in the middle of a move.
    void breakOff();
    Move sleep();
    Move chase();
    Move slam();
    Move leap();
    Move finishSlam();
    Move spin();
    Move thrust();
    Move tune();
    Move aimHookshot();
    Move pull();
    Move landAtPost();
    Move volley();
    Move throwFire();
    Move die();

    void decideAttack();
    void unlockPowers();
    void standAndTurn(bool turns);
    void turnToPlayer(float share);
    void slowDown() const;
    void letSoulOut();

    // His blows
    void strike(Vec3 place, float force, float poise) const;
    void slowPlayer();
    void slamImpact();
    void slashAround();
    void stab();
    void chooseAfterSlash();
    void flyOn();

    // The player's powers in his hands
    void choosePost();
    Vec3 hookshotTarget() const;
    void arrive();
    void showChain(float length);
    void shootBomb();
    void fireMissile(bool direct);
    void shootFire();
    void spawnFireball();

    void flashScreen() const;
    bool isInFront() const;
    float healthPercent() const;

    Ref<CharacterMoveRootAnim> movement;
    Ref<LineRenderer> chain;
    Ref<CameraFocusObject> camFocus;
    Ref<ParticleSystem> weaponParticles;

    bool animLocked = false;
    bool jumpMid = false;         // his next leap leads to the middle
    bool doBigBombPhase = false;  // missiles come next
    int shotsFired = 0;

    bool inAir = false;
    float jumpTween = 0;
    Vec3 jumpStart{0}, jumpEnd{0};

    Ref<SceneObject> targetHookshotPost;
    std::size_t hookIndex = 0;
    Vec3 dashStart{0};

    bool side = false;
    Vec3 spawnBombsPos{0};

    float tuningSpeedLockTimer = 0;  // seconds for which the player stays as slow as can be
};
