#pragma once
#include "engine/engine.h"

class AI_Pathfinder;
class AI_Patrol;
class AI_Sibling;
class Animator;
class Body;
class CharacterMovementControl;
class CombatEngager;
class Damageable;
class Emotes;
class EnemyGroup;
class EnemyWave;
class GameRoom;
class GroundSensor;

/// The base of every enemy's brain: his state, what he sees, how he gets into a fight and out of
/// it. What he does in each state is up to the class that derives from it, in its step hook. All
/// brains can be paused at once.
class AI_Brain : public Component {
public:
    /// Each kind of enemy uses some of them, in its own way. Nobody leaves `Dead`; `Interrupt` is a
    /// stagger.
    enum class AIState {
        Idle,
        Patrol,
        LastStand1,
        LastStand2,
        Feared,
        Dead,
        Pause,
        Chase,
        ChaseToAttack,
        PathTest,
        Attack,
        DecideAttack,
        PrepAttack,
        EndAttack,
        GrabSword,
        PrepSwordSlam,
        SwordSlam,
        Slash,
        BackStep,
        SideStepLeft,
        SideStepRight,
        PrepTeleport,
        TeleportOut,
        TeleportIn,
        Teleport,
        TeleportEnd,
        Swim,
        Laser,
        Slam,
        SlamLeft,
        SlamRight,
        Interrupt,
        Stunned,
        Throw,
        PrepDash,
        Dash,
        PrepJump,
        JumpSlam,
        Land,
        PrepDefend,
        Defend,
        PrepShoot,
        Shoot,
        PrepBirthChild,
        BirthChild,
        BeingBorn,
        Scream,
        Turn,
        MegaDashPrep,
        MegaDashAtPlayer,
        MegaDash,
        Jump,
        SpawnMinion,
        Wait,
        MegaSlam,
        Melee,
        PrepTransform,
        Transform
    };
    /// Of a fight with a boss.
    enum class Phase { One, Two, Three, Four, Five, Final };

    /// All that have been set up and are still there.
    static inline std::vector<Ref<AI_Brain>> brainList;
    static inline bool brainsPaused = false;

    // --- Set by the scene: what he sees
    Vec3 eyeLine{0};                      // from his position to his eyes
    float fov = 60;                       // degrees; from 360 on he sees behind himself, too
    float visionDistance = 0;             // within the field of view
    float baseCombatTriggerDistance = 8;  // closer than this he notices the player anyway
    Ref<SceneObject> fovTransform;        // looks along its forward axis; none: his own
    Ref<SceneObject> spineTransform;
    Ref<GameRoom> currentRoom;  // none: the one where the player is
    bool alwaysKnowWherePlayerIs = false;

    // --- Set by the scene: how far away he sleeps, see AI_Master
    bool cullAtRange = true;
    float cullRange = 0;  // 0: the usual

    // --- How he is
    AIState state = AIState::Idle;
    AIState oldState = AIState::Idle;
    Vec3 spawnPoint{0};
    float timer = 0;         // seconds; each kind of enemy has its own use for it
    bool isEngaged = false;  // has been in a fight

    // --- His other parts; some enemies lack some
    Ref<Body> body;
    Ref<GroundSensor> groundSensor;
    Ref<CharacterMovementControl> control;
    Ref<AI_Pathfinder> pathfinder;
    Ref<CombatEngager> combatEngagement;
    Ref<Damageable> dmg;
    Ref<Emotes> emotionDisplay;
    Ref<Animator> anim;
    Ref<AI_Sibling> siblings;
    Ref<AI_Patrol> patrol;
    Ref<EnemyGroup> enemyGroup;

    // --- All brains: they stand still while the player is in a cutscene or talks
    static void Pause();
    static void Resume();

    // --- State
    AIState GetState() const { return state; }
    /// False when it is refused: he is dead, or in that state already.
    virtual bool SetState(AIState newState);
    bool IsAlive() const;
    bool IsPaused() const { return paused; }
    /// Finds his parts, once. Whoever needs a brain before its start calls it.
    void init();

    // --- Fights
    virtual void EngageCombat();
    void DisengageCombat();
    bool IsInCombat() const;
    virtual bool CanAttack() { return true; }
    virtual void StartAttack();
    virtual void BecomeIdle();
    virtual void BecomeHostile() {}
    /// An ally or a battle tells where the player is.
    virtual void CommunicateTargetPosition(Vec3 /*p*/) {}
    virtual void WakeSibling() {}
    virtual void SetWave(EnemyWave* /*wave*/) {}
    void SetEnemyGroup(EnemyGroup* group);

    // --- What his clips tell, through AI_Animation
    virtual void StartAttackAnimation() {}
    virtual void ApplyDamage() {}
    virtual void EndAttackAnimation() {}
    virtual void EndStagger() {}
    virtual void Jump() {}
    virtual void LandAnimation() {}
    void Anim_PlaySound(std::string_view id);

    // --- Where the player is; without one, where he himself is
    Vec3 playerPosition() const;
    Vec3 toPlayer() const { return playerPosition() - object().position(); }
    float playerDistance() const { return length(toPlayer()); }
    /// Ahead, for whoever looks backwards, as his model does.
    Vec3 front() const { return -object().forward(); }

    // --- Senses
    /// Within `fov` degrees and his vision distance, or close to him.
    bool CanSeePlayer(float fov, bool doRaycast) const;
    /// Wherever the player is in his room; with `doRaycast` nothing may stand between them.
    bool CanSeePlayer(bool doRaycast) const;
    bool CanSeePoint(Vec3 p) const;
    float DistanceToPoint(Vec3 p) const { return distance(object().position(), p); }
    /// With what the player's enchantments make of it.
    float GetVisionDistance() const;
    void SetAlwaysKnowWherePlayerIs(bool a) { alwaysKnowWherePlayerIs = a; }

    void SetRoom(GameRoom* room);
    void LeaveRoom(const GameRoom* room);
    SceneObject& GetSpineTransform() const { return spineTransform ? *spineTransform : object(); }

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;

protected:
    // --- What he is heard and seen to do; without an animator the last two do nothing
    virtual void sound(std::string_view name) const;
    void trigger(std::string_view name) const;
    void setBool(std::string_view name, bool value) const;
    /// His brain carries him through the air: a pause holds him there.
    virtual bool isLeaping() const { return false; }

private:
    void pause();
    void standStill();
    void resume();
    bool sameRoomAsPlayer() const;
    bool isInView(Vec3 p, float fov) const;
    bool canSeePoint(Vec3 p, float fov, bool ignoreDistance) const;

    bool initialized = false;
    bool paused = false;
    bool disabledByPause = false;
    bool heldInAir = false;
    float pauseAnimSpeed = 1;
};
ENUM_NAMES(AI_Brain::AIState, "Idle", "Patrol", "LastStand1", "LastStand2", "Feared", "Dead",
           "Pause", "Chase", "ChaseToAttack", "PathTest", "Attack", "DecideAttack", "PrepAttack",
           "EndAttack", "GrabSword", "PrepSwordSlam", "SwordSlam", "Slash", "BackStep",
           "SideStepLeft", "SideStepRight", "PrepTeleport", "TeleportOut", "TeleportIn", "Teleport",
           "TeleportEnd", "Swim", "Laser", "Slam", "SlamLeft", "SlamRight", "Interrupt", "Stunned",
           "Throw", "PrepDash", "Dash", "PrepJump", "JumpSlam", "Land", "PrepDefend", "Defend",
           "PrepShoot", "Shoot", "PrepBirthChild", "BirthChild", "BeingBorn", "Scream", "Turn",
           "MegaDashPrep", "MegaDashAtPlayer", "MegaDash", "Jump", "SpawnMinion", "Wait",
           "MegaSlam", "Melee", "PrepTransform", "Transform")
ENUM_NAMES(AI_Brain::Phase, "One", "Two", "Three", "Four", "Five", "Final")
