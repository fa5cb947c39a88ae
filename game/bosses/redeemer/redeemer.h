#pragma once
#include "engine/animation/moves.h"
#include "game/ai/ai_brain.h"

class BaseKey;
class CameraFocusObject;
class DamageableCharacter;
class MeshRenderer;
class MovingHitbox;
class ParticleSystem;
class PulsePusher;
class RedeemerLaser;
class RedeemerMissilePool;
class RedeemerPartControl;
class RedeemerThruster;

/// A giant machine. It walks after the player, sweeps with its fists and leaps; hurt, it fires missiles,
/// and comes apart to let its laser out. In the end a corpse takes its place.
class Redeemer : public AI_Brain {
public:
    // --- Set by the scene: the fight
    Ref<BaseKey> enterTrigger;       // begins it
    Ref<BaseKey> lockMusicThisTime;  // unlocked: somebody else makes the music
    Ref<SceneObject> roomCentre;
    Ref<CameraFocusObject> camFocus;  // off until the fight
    bool cutsceneOnly = false;        // stands there and does nothing

    // --- Set by the scene: its body
    Ref<MovingHitbox> leftHand, rightHand;
    std::vector<Ref<RedeemerThruster>> coreThrusters;
    Ref<SceneObject> core;  // gone with its life
    std::vector<Ref<MeshRenderer>> insidePlanes;
    std::vector<Ref<ParticleSystem>> steamParticles;  // two in front, two gargoyles, one behind
    Ref<ParticleSystem> sparkParticles, punchDustParticles;
    Ref<ParticleSystem> particleDripper;  // the more, the less health it has
    Ref<SceneObject> impactSlamPrefab, redeemerCorpsePrefab;
    Colour flashColor;  // of the picture at its end
    float flashFadeTime = 0.1f;
    float shineGlow = 2;

    // --- Set by the scene: its attacks
    Curve jumpCurve;  // share of the way over a leap
    Ref<RedeemerMissilePool> missilePool;
    Ref<SceneObject> leftMissileLauncher, rightMissileLauncher;
    float missileCooldown = 12;  // seconds between volleys
    int maxMissileCount = 24;    // half of it before its last phase
    float timeBetweenMissiles = 0.15f;

    // --- How it is
    bool startedFight = false;
    int currentPhase = 0;  // 0 to 2
    float jumpCooldown = 0, laserCooldown = 0, punchCooldown = 0, canFireMissilesTimer = 0;
    bool shooting = false;
    int missileCount = 0;      // of this volley
    int count = 0;             // sweeps since its last spin
    bool currentHand = false;  // the right one

    Moves moves{*this, [this] { breakOff(); }};

    bool SetState(AIState newState) override;
    /// The laser has struck the player: it ends soon.
    void StopLaser();
    void GetHit();
    void OnDeath();

    // --- Told by its clips; its moves wait for the others
    void Anim_StartThrusters();
    void Anim_StopThrusters();
    void Anim_PunchImpact(int drill);
    void Anim_DoublePunchImpact();
    void Anim_Footstep();
    void Anim_FootUp();
    void Anim_Thud();
    void Anim_EnableHitbox() { enableColliders(true); }
    void Anim_DisableHitbox() { enableColliders(false); }
    // Sides: -1 left, 1 right, 0 both.
    void produceSteam_Front(int side);
    void produceSteam_Gargoyle(int side);
    void produceSteam_Back();
    void SteamAll();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;

    // --- His own names for borrowed states
    static constexpr AIState ChargeLaser = AIState::Teleport,
                             PrepLeapToCentre = AIState::PrepTransform,
                             LeapToCentre = AIState::Transform;

private:
    // What it does, from the first step to the last
    Move fight();
    Move punch();
    Move leapAtPlayer();
    Move fireLaser();
    Move leap(AIState flight);
    Move fadeAway();
    /// Its clip was cut off in the middle of a move.
    void breakOff();

    void calcPhase();
    void startMusic();
    void turnToPlayer();
    void setFootDown();

    // Fists
    bool playerOnRight() const;
    void scrape();
    void stopSparks();
    const Ref<MovingHitbox>& hand() const { return currentHand ? rightHand : leftHand; }
    void impactAt(const Ref<MovingHitbox>& one) const;
    void impactAtBoth() const;

    void push(bool on) const;

    // Missiles
    void shootMissiles();
    void updateMissiles(float time);
    void fireMissile();
    Vec3 missileTarget() const;

    // Its end
    void glow(float amount) const;
    void leaveCorpse();

    void enableColliders(bool on) const;

    std::vector<Ref<Collider>> colliders;
    Ref<RedeemerPartControl> partControl;
    Ref<RedeemerLaser> theLaser;
    Ref<PulsePusher> pulser;
    Ref<DamageableCharacter> dmgChar;
    Ref<BaseKey> killKey;

    bool footDown = false;  // it only turns while it lifts one
    bool playMusic = false;

    float rocketCountdown = 0, missileTimer = 0;
    bool side = false;  // of the next missile
};
