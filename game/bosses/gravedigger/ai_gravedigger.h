#pragma once
#include "engine/animation/moves.h"
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BaseKey;
class Bullet;
class CharacterMoveRootAnim;
class Light;
class PulsePusher;
class SlashRing;

/// The gravedigger: a giant with a shovel who slams the ground, slashes in chains, leaps, and raises a
/// slab against arrows that seek him. Badly hurt, he calls the dead from the middle of his arena.
///
/// His clips decide when a blow lands and what comes after it: assets/animators/gravedigger.json.
class AI_Gravedigger : public AI_Brain {
public:
    // --- Set by the scene
    bool friendly = false;          // does nothing
    float fightTriggerRadius = 25;  // the player wakes him within it
    Ref<BaseKey> fightActiveKey;    // unlocked when the fight begins; may be none
    Ref<BaseKey> musicStartedKey;   // while it is locked, he starts the music
    Ref<SceneObject> arenaBounds;   // there during the fight
    Ref<SceneObject> roomCentre;    // where he calls the dead

    // --- Set by the template
    Ref<SceneObject> slamPoint, slamPoint2, slashPoint;  // where his blows and leaps land
    Ref<SceneObject> slamImpactPrefab, shockwavePrefab, graveBlockerPrefab, zombiePrefab;
    Ref<SlashRing> swordSlash, overheadSlash, jumpSlash;
    float ikSpeed = 1;
    float timeBetweenZombies = 0.65f;    // seconds, while he calls them
    int maxZombies = 7;                  // he stops after one more
    float timeBetweenZombiesCasual = 4;  // seconds, when he is nearly beaten
    Ref<Light> fightLight;               // darkens and flickers meanwhile
    Colour endLight;
    float flickerMaxTime = 0.1f;

    // --- How the fight goes
    bool fightStart = false;
    bool isSpawningZombies = false;
    float zombieCooldown = 0;  // seconds until he may call them again

    Moves moves{*this, [this] { breakOff(); }};

    bool SetState(AIState newState) override;
    void OnDeath();
    /// Something that goes with him.
    void AddJunk(SceneObject* thing);
    /// An arrow seeks him.
    void TryBlock(const Bullet& bullet);

    // --- Told by his clips; his moves wait for the others
    void SlamImpact();
    void ShowOverheadSlash();
    void ShowSlash(int dir);
    void ShowJumpSlash();
    void DoSlashDamage();
    void Anim_SetCanRotate(int value);
    void AnimEnd();
    void decideAttackSlowly();
    void Anim_CheckFollowUpAttack();
    void Anim_EndSummon();
    void Anim_StartSlamSound();
    void Anim_StepRun();
    void Anim_StepWalk();
    void Anim_PrepSlam();
    void Anim_PrepJump(int value);
    void Anim_StartSwingJump();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;

    // --- His own names for borrowed states
    static constexpr AIState ShovelJump = AIState::Teleport, Block = AIState::Defend,
                             CallTheDead = AIState::SpawnMinion, RunAttack = AIState::Dash;

private:
    static constexpr float attackRange = 10;

    // What he does in each state, from its first step to its last
    Move moveOf(AIState newState);
    /// His clip was cut off in the middle of a move.
    void breakOff();
    Move lookAround();
    Move chase();
    Move runUp();
    Move rest();
    Move slash();
    Move slam();
    Move slamRepeatedly();
    Move slamRunning();
    Move crouch();
    Move leap();
    Move leapWithShovel();
    Move hideBehindShovel();
    Move callTheDead();

    // From state to state
    void startFight();
    void shutArena();
    void openArena();
    void fallBackOn();
    void chooseAttack(bool mayCallTheDead);
    void decideAttack(float seconds);
    void follow(float pace);
    void stop();
    void lookMore();
    void lookLess();
    void turnToPlayer(float share);
    void aim(float share);
    void clearTriggers();

    // His blows
    void strikeWithShovel();
    void swing(const Ref<SlashRing>& arc, bool flipped);
    void shootWave(Vec3 from, Vec3 way);
    void flyTowards(Vec3 target, float share);
    void slamAllAround();

    // The dead
    void raiseTheDead();
    void raiseOne();
    void showFightLight();
    void endFightLight();
    void clearJunk();

    Ref<AILookAtIK> ikControl;
    Ref<PulsePusher> pulser;
    Ref<CharacterMoveRootAnim> rootMover;
    std::vector<Ref<SceneObject>> junkList;
    float ikValue = 0;

    int attackNum = 0;  // the place in the order of his attacks
    int dashCounter = 0;
    bool slamsNext = false;  // slams and leaps in turn when he can't reach the player
    bool canRotate = true;
    float hitCheckTimer = 0;

    bool willSpawnMinion = false;
    int zCount = 0;
    float zTimer = 0, zTimerCasual = 0;

    Colour startAmbience, startLight;
    bool didInitLights = false;
    float lightTween = 0, flickerTimer = 0, flickerIntensity = 1;
};
