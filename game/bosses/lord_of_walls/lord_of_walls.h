#pragma once
#include "game/bosses/boss.h"

class ArrowReturnPower;
class BossWeaponHPBar;
class PortalMover;
class Spawner;
class Wall4HpGrabber;

/// A piece of a wall with loose hands that reach out of the world: they take health off the player's
/// display, and then his own health bar, which he wields as a sword. He charges, shoots an arrow that
/// comes back, and sinks into a portal that lets enemies out elsewhere.
///
/// His forward axis points away from the player.
class LordOfWalls : public _BOSS {
public:
    // --- Set by the scene: the arena
    std::vector<Ref<SceneObject>> teleportPoints;
    Ref<PortalMover> portal;
    Vec3 portalScale{0};  // at the start

    // --- Set by the scene: how he gets his sword
    Ref<SceneObject> uiGrabHand;       // no clip moves it
    float grabOffset = 0;              // where it takes hold, in lengths of the bar from its middle
    Curve grabCurve;                   // share of the way to the bar, over a second
    Curve grabOffsetYCurve;            // and how much higher
    Curve pullCurve;                   // share of the way back to him
    Curve pullRotateCurve;             // how far the bar turns meanwhile, in quarter turns
    Ref<BossWeaponHPBar> hpBarWeapon;  // off until he has it
    Ref<SceneObject> grip;             // of the sword

    // --- Set by the scene: his other attacks
    Curve dashCurve;  // of his speed, over a second
    Ref<SceneObject> arrowHandBone;

    int phase = 0;          // 0 to 2
    float oldHealth = 999;  // at his last journey
    int attackCounter = 0;  // attacks until he takes health again
    bool hasBar = false;

    bool SetState(AIState newState) override;
    void doTeleport() { SetState(AIState::TeleportIn); }
    void OnDeath();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;  // his clips have moved him
    void onDisable() override;

    // --- His own names for borrowed states
    static constexpr AIState GrabHealth = AIState::Throw, InsideWall = AIState::Defend;

private:
    // From state to state
    void enter(AIState newState);
    void act();
    void updatePhase();
    void giveSword();
    void chooseAttack();
    bool isNear() const;

    // Charge, bow and sword
    void prepareDash();
    void dash();
    void aimBow();
    void turnTowardPlayer(float speed);
    void setKinematic(bool value);

    // The portal
    void chooseTeleportPoint();
    void travel();
    void roamPortal();
    void spawnEnemy();

    // The bar
    void startGrabbingBar();
    void reachForBar(float time);
    void pullBar(float time);
    void takeBar();
    Vec3 barGrip() const;

    Ref<Spawner> eSpawner;
    Ref<ArrowReturnPower> arrows;
    Ref<Wall4HpGrabber> hpGrabber;

    std::size_t teleportIndex = 0;
    Vec3 teleportStartPos{0};
    bool justTeleported = false;
    Vec3 dashVector{0};    // from the player to him
    float spawnTimer = 0;  // seconds

    bool grabbingBar = false, pullingBar = false;
    Vec3 startGrabPos{0};
    float grabTimer = 0;  // seconds
};
