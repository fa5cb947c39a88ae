#pragma once
#include "game/actors/damageable.h"
#include "game/ai/ai_brain.h"

class BaseKey;
class Drawable;
class FrogBoss;
class FrogMusic;
class FrogSeptre;
class FrogWeakspot;
class ParticleSystem;
class TemporaryParticles;

/// The frog king: he hops over the floor on his sceptre and breaks a tile with every landing, then
/// slams his mace and rests. His back is laced into a corset; each blow on it snaps a lace and flings
/// him into the water, out of which he bursts below the player. After the third he is too fat to
/// stay a king: the second stage of the fight takes over.
///
/// His clips decide when he hops and lands: assets/animators/frog_king.json.
class FrogBoss : public AI_Brain {
public:
    // --- Set by the scene
    Ref<SceneObject> fattyContainer;  // the second stage, off until then
    Ref<FrogSeptre> septre;           // of the floor; his mace strikes it
    Ref<SceneObject> floorCentre;
    float floorSize = 0;
    Ref<BaseKey> startKey;  // he waits for it; none: he starts at once
    Ref<BaseKey> fightKey;  // unlocked when he starts; may be none
    Ref<FrogMusic> musicControl;

    // --- Set by the template
    float pogoRange = 8;
    float maxPogoTime = 1;  // seconds of a hop
    Curve jumpCurve;        // of a hop's way, over its time
    Curve smashCurve;       // of the way out of the water
    Ref<SceneObject> impactSlamPrefab, splashPrefab, weakspotBreakPrefab;
    Ref<SceneObject> maceSlamPoint;
    Ref<TemporaryParticles> dripParticles;
    std::vector<Ref<Drawable>> weakSpot1, weakSpot2, weakSpot3;  // his laces
    std::vector<Ref<ParticleSystem>> particleWeak1, particleWeak2, particleWeak3;
    Curve timeSlowdown;                            // the pace of the game while a lace snaps
    Curve stunnedJumpCurve, stunnedDistanceCurve;  // of his flight into the water

    int maxPogoJumps = 2;  // one hop more ends a row of them
    int phase = 0;         // laces that were hit

    bool SetState(AIState newState) override;
    void WeakspotHit();

    /// Each frame, while he can be struck on his back: light runs over the laces.
    void shineWeakspot();

    // --- Told by his clips
    void Anim_PrepJump();
    void Anim_StartPogo();
    void Anim_PogoDrop();
    void Anim_PogoSlam();
    void Anim_StartSmash();
    void Anim_MaceSlam();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;

    // --- His own names for borrowed states
    static constexpr AIState PogoHop = AIState::JumpSlam, PrepSmash = AIState::Teleport,
                             SmashLeap = AIState::TeleportOut, FlungSlowly = AIState::Stunned,
                             Flung = AIState::Scream;

private:
    static constexpr float rumbleRange = 45;  // the pad feels his leaps up to here

    bool isStarted();
    void turnTo(Vec3 way, float share);
    void turnToPlayer(float share);
    Vec3 wayToPlayer() const;

    // Hops
    void takeOff();
    void planHop();
    Vec3 chooseNextNode() const;
    void land();
    void followHop(const Curve& curve);
    void breakTileBelow() const;

    // Hit and under water
    std::vector<Ref<Drawable>>& lace();
    std::vector<Ref<ParticleSystem>>& laceParticles();
    void showShine(float offset);
    void snapLace();
    void runSlowMotion();
    Vec3 getSubmergePosition() const;
    void fling();
    void goUnder();
    void splash();
    void swim();
    void startUnderwater();

    Ref<FrogWeakspot> weakspot;
    bool started = false;
    float startHeight = 0;

    int pogoCount = 0;  // hops in this row; below 0: the last one
    float pogoTimer = 1;
    Vec3 pogoStartPos{0}, pogoDiff = axis::forward;

    float shine = 0;     // of the laces: runs of light, of which two of three aren't seen
    int weakSpotId = 0;  // laces that have snapped
    bool popped = false;
    float slowTimer = 0;  // real seconds since the blow
    float submergeTween = 1;
    Vec3 submergeStartPos{0}, submergePos{0};
    float tileTimer = 0;  // seconds until he leaps out of the water
    bool didSplash = false;
};

/// The frog king's laces: only who stands behind him reaches them.
class FrogWeakspot : public Damageable {
public:
    Ref<FrogBoss> master;

    bool CanHit(Vec3 origin, DamageType type) override;
    bool ReceiveDamage(const Hit& hit) override;
};
