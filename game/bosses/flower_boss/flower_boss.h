#pragma once
#include "game/bosses/boss.h"

class CameraFocusObject;
class GrowBush;
class RootAttack;
class VineTentacleControl;

/// The flower boss: a bulb on tentacles, with a head on a long neck. He spins at the player until he
/// meets a wall, digs his tentacles in and hangs above the middle of the arena while roots hunt below
/// him; each tentacle has to be struck before he comes down and beats about himself.
///
/// Without health he makes a last stand. Only a hit on the head ends that, and unlocks the key on his
/// object.
class FlowerBoss : public _BOSS {
public:
    // --- Set by the scene
    Ref<SceneObject> roomCenter;             // of his arena
    std::vector<Ref<SceneObject>> trackers;  // places that move about; the roots follow them

    // --- Set by the template
    Ref<SceneObject> head;
    std::vector<Ref<SceneObject>> neck;  // its links, from the bulb to the head
    Ref<SceneObject> petalsPrefab;       // that his head loses in the end
    Ref<SceneObject> rootPrefab;         // a RootAttack
    Ref<SceneObject> bushPrefab;         // a GrowBush
    float slamRotationSpeed = 45;        // degrees a second, while he beats about himself
    float slamRotationAccel = 90;        // gained a second; a dash takes 20 times both

    bool SetState(AIState newState) override;
    void FinalHit() override;
    void Engage();

    // --- Sent to his object
    void GetHit();
    void OnDeath();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onDisable() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

    // --- His own names for borrowed states
    static constexpr AIState GoToCentre = AIState::PrepAttack, HuntWithRoots = AIState::Attack,
                             BeatAbout = AIState::SwordSlam;

private:
    // From state to state
    void leave(AIState oldState);
    void enter(AIState newState);
    void act();
    void checkGround();
    void turn();

    // The dash
    void prepareDash();
    void startDash();
    void dash();
    bool spinUp(float factor);
    void bump(const Collision& collision);
    void glanceOff(Vec3 away);
    void bounce();
    void aim();

    // Roots
    void goToCentre();
    void walkToCentre();
    bool settle();
    void growBushes();
    void explodeBushes();
    void startRootAttack();
    void attackWithRoots();
    void endRootAttack();
    RootAttack* spawnRoot(SceneObject& place);

    // The last stand
    void startLastStand();
    void standLast();
    void flopHead();

    // His end
    void witherAround();
    void shedPetals(Vec3 place) const;
    Routine collapse();

    Ref<VineTentacleControl> vines;
    Ref<CameraFocusObject> camFocus;
    Ref<WeakSpot> weakSpot;

    float rotationSpeed = 0;  // degrees a second
    bool groundFlag = true;   // stood on the ground in the last step

    Vec3 dashVector{0};
    float bigDashFailsafe = 0;  // seconds until a dash ends by itself
    float hitWallTimer = 0;     // until the next wall counts
    bool lessThanHalfHP = false;
    int hitWallCount = 0;

    std::vector<Ref<RootAttack>> rootList;
    float rootTimer = 0;        // seconds until the next one
    std::size_t rootIndex = 0;  // the tracker that it follows
    std::vector<Ref<GrowBush>> bushList;

    Vec3 headPos{0};  // where his head sinks to, as seen from him
};
