#pragma once
#include "game/ai/ai_brain.h"

class AILookAtIK;
class BaseKey;
class FrogFloorHinge;
class FrogSeptre;
class HurlPot;
class ParticleSystem;
class SoulEmerge;
class TemporaryParticles;
class WaterSmasher;

/// The frog king without his corset. He leaps from the water onto the floor and sucks its tiles and
/// the player into his mouth, then back into the water, from where he lifts the floor or spits. A
/// bomb that he swallows stuns him.
///
/// His clips decide what comes when: assets/animators/fat_frog.json.
class FatFrogBoss : public AI_Brain {
public:
    // --- Set by the scene
    Ref<FrogFloorHinge> floor;
    Ref<FrogSeptre> septre;  // of the floor; pulses at his death
    Ref<WaterSmasher> smasher;
    Ref<SceneObject> centrePoint;       // of the floor: where his first leap goes
    Ref<SceneObject> startPoint;        // in the water, where he lifts the floor
    Ref<SceneObject> jumpOffPoint;      // in the water, from where he spits
    Ref<BaseKey> wetLock, drylock;      // unlocked as he dies in the water, on the floor
    Colour flashColor = Colour::white;  // over everything as he dies
    float flashFadeTime = 0.1f;         // seconds

    // --- Set by the template
    Ref<SceneObject> mouthBone;
    Ref<SceneObject> landingSign;  // on the floor where he comes down
    Ref<SceneObject> jumpSlamImpactPrefab;
    Ref<SceneObject> shotPrefab;  // a HurlPot
    std::vector<Ref<ParticleSystem>> splashParticles;
    Ref<ParticleSystem> mouthExplosionParticles;
    Ref<TemporaryParticles> drips;
    Ref<SoulEmerge> endingSoul;
    float mainSuckPower = 5;  // units a second that the player is pulled at full strength
    Curve jumpCurve;          // of a leap's way, over its time
    float jumpAirTime = 1;    // seconds

    /// He swallows what comes near.
    bool IsSucking() const { return state == Suck; }
    /// A bomb has reached his mouth.
    void SuckUpBomb();
    /// A pot that he has thrown is gone.
    void DestroyBomb(HurlPot& shot);

    bool SetState(AIState newState) override;
    void OnDeath();

    // --- Told by his clips
    void Anim_Scream();
    void Anim_StartJump();
    void Anim_JumpPeak();
    void Anim_JumpSlam();
    void Anim_Suck();
    void Anim_SuckSound();
    void Anim_JumpOff();
    void Anim_JumpLandOff();
    void Anim_HandClamp(int value);
    void Anim_DoTilt();
    void Anim_DropTilt();
    void Anim_Reload();
    void Anim_Shoot();
    void Anim_Turn();
    void Anim_ButtWiggle();
    void Anim_StartMovement();
    void Anim_MouthExploded();
    void Anim_SuckBombHeadSlam();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;

    // --- His own names for borrowed states
    static constexpr AIState Suck = AIState::PrepShoot;

private:
    void startJump();
    void followJump();
    void showLandingSign() const;
    void leaveGround();
    void land(bool isOnFloor);
    void suck();
    void pullPlayer();
    void lookAtPlayer();
    Vec3 placeAtPlayer() const;
    void die();

    Ref<AILookAtIK> lookIk;
    float ikWeight = 0;
    Vec3 jumpOffPos{0}, startPos{0};  // of the points at the start: the floor may carry them along

    Vec3 jumpStart{0}, jumpEnd{0};
    float jumpTween = 1;
    bool firstJump = true;
    bool isOffFloor = false;  // his leap leads into the water
    bool jumpAway = false;    // the next leap off the floor leads to `startPoint`
    bool onPlatform = false, diedOnPlatform = false;

    float suckStrength = 0;  // 0 to 2
    int suckTileCount = 0;
    int shots = 0;
    std::vector<Ref<HurlPot>> bombList;
};
