#pragma once
#include "engine/physics/physics.h"
#include "game/bosses/lord_of_doors/lord_brain.h"

class BaseKey;
class Bullet;
class Cutscene;
class LodCamera;
class LodRoller;
class LodShooterDoorUpdater;
class LodSounds;
class MegaSphere;
class RedeemerLaser;
class SilenceEffect;
class SoundEventTrigger;

/// The lord of doors in his gauntlet: a run of arenas, in each of which a copy of him fights with moves
/// of its own. Beaten, he flies on to the next one; in the last one he dies.
///
/// His clips say when a blow lands and what comes after it: assets/animators/lord_gauntlet.json.
class LodBoss2 : public LodBrain {
public:
    // --- Set by the scene
    /// His moves besides his fists. Throne: one laser at the end. Pot: snaps doors open. Forest: hops.
    /// Yeti: rolls. With none of them set he has all of these moves.
    bool thronePhase = false, potPhase = false, forestPhase = false, yetiPhase = false;
    bool forceRespawn = false;        // from the start of this fight death leads back to it
    Ref<Cutscene> deathCutscene;      // in the last arena: his end
    Ref<SceneObject> roomCentre;      // on the floor
    float roomCentreJumpLimiter = 0;  // how far from it he jumps; 0: anywhere
    Ref<SceneObject> laserShootPos;   // where he floats while he fires the laser
    Ref<LodShooterDoorUpdater> shooterDoorControl;
    Ref<BaseKey> introMusicPlayed;      // while it is locked, his music begins with the fight
    Ref<SoundEventTrigger> soundEvent;  // fired as he appears
    Ref<SceneObject> blocker;           // on once he fights
    Ref<SceneObject> stairs;            // sink once he fights

    // --- Set by his template
    Ref<LodCamera> trackingCam;
    Ref<LodSounds> soundObject;             // none: he is heard from himself
    Ref<LodRoller> rollerLord;              // his rolling form, off
    Ref<SceneObject> laserTransform;        // the laser follows it
    Curve laserMoveCurve, laserMoveYCurve;  // of his way up there
    Curve jumpCurve;                        // height of a jump
    Curve hopTurnCurve;
    float hopTimeInAir = 1;  // seconds
    float hopHeight = 1;
    float spreadMaxBullets = 1, spreadAngle = 0;  // of the shots after a hop; degrees
    Ref<Bullet> bulletPrefab;
    Ref<MegaSphere> aoeClapSphere;
    Ref<SilenceEffect> silenceEffectPrefab;
    Colour mainColor = Colour::white;  // of the clap that slows the player

    // --- How the fight goes
    bool fightStarted = false;
    int meleeCounter = 1;    // chains until the next special move
    int backswingCount = 0;  // backswings that are left
    float aoeChance = 0;     // percent: a great clap instead of a chain

    /// A copy that waits begins to fight.
    void DoActivateTrigger();
    bool SetState(AIState newState) override;
    void NextPhase() override;
    /// He has been rolling, and is himself again.
    void EndRoll();
    /// Also told by the laser, when it has hit.
    void StopLaser();
    /// Within a unit.
    static std::optional<physics::Hit> GroundBelow(Vec3 place);

    // --- Told by his clips. A hand is 0 for the left one, 1 for the right one, 2 for both.
    void Anim_PlaySound(std::string_view id) { sound(id); }
    void setIkOn(bool on);
    void resetCamera() { followWithCamera(0.25f); }
    void Anim_Jump(int number);
    void Anim_SlamImpact(int hand);
    void Anim_LandSlamImpact();
    void Anim_EndMeleeChain();
    void Anim_Backswing_End();
    void Anim_HopStart();
    void Anim_HopSlam();
    void EndRollDoOneHop();
    void Anim_StartAoECharge();
    void Anim_AoEClap();
    void Anim_FingerSnap();
    void Anim_SpawnShooterDoor();
    void Anim_EndFingerGuns();
    void Anim_StartLaser();
    void Anim_StartSpaghetti() { SetState(FlyOff); }
    void Anim_RollPrepped();
    void Anim_Silent_Clap();

    void onStart() override;
    void onEnable() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;

    // --- His own names for borrowed states
    static constexpr AIState Backswing = AIState::Attack, PunchChain = AIState::Melee,
                             Silence = AIState::Slam, GreatClap = AIState::Scream,
                             HopAbout = AIState::JumpSlam, RollUp = AIState::PrepDash,
                             LaserRun = AIState::SpawnMinion, FlyOff = AIState::Teleport;

protected:
    void sound(std::string_view name) const override;

private:
    void startMusic();
    // From state to state
    void enter(AIState newState);
    void act();
    void decide();
    bool swingBack();
    bool tryMelee();
    void nextSpecialMove();
    void startTeleportOut();
    void die();
    void sinkStairs();

    // Leaps, hops and landings
    Vec3 jumpTarget(bool overGround) const;
    Vec3 insideRoom(Vec3 place) const;
    void jumpDown(float time);
    void fallAfterRoll();
    void landOnGround();
    void hop(float time);
    void endHop();
    void fireFan();

    // The laser and the bulls
    void startLaserRun();
    void floatUp(float time);
    void releaseBulls(float time);

    // The clap that slows the player
    void giveBackSpeed();
    void endSilence();

    void setGlow(float value);
    void followWithCamera(float power);
    void rumble(float strength, float time, float falloff = 0) const;

    Ref<BaseKey> fightActiveKey;
    Ref<RedeemerLaser> theLaser;
    Vec3 startPos{0}, stairPos{0};
    float stairTime = 0;
    float glow = 0;
    bool nextPhaseCalled = false;  // in the throne room: one laser yet, and he leaves
    int specialMoveCounter = 0, bullLaserCount = 0;

    Vec3 jumpStart{0}, jumpEnd{0};
    float jumpTween = 0;          // seconds
    float dropFallbackTimer = 0;  // seconds until he has landed, ground or not
    float rollCooldown = 0;

    int hopCount = 0;
    bool isHopping = false;
    Vec3 hopStart{0}, hopTarget{0};
    Quat startHopRot = noTurn, hopRotTarget = noTurn;
    float hopTween = 0;  // from 0 to 1

    Vec3 laserPos{0}, laserMoveStartPos{0};
    float laserMoveTween = 0;  // from 0 to 1
    float bullThroneTimer = 0, bullTimer = 0;

    Ref<SilenceEffect> silenceEffect;
    float tuningSpeedLockTimer = 0;  // seconds for which the player stays slow
    float afterClap = 0;             // seconds until the hops
};
