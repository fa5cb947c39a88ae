#pragma once
#include "game/ai/ai_brain.h"

/// Belongs to somebody, its master, and hovers at his side. Told to attack, it circles him and fires
/// a volley that comes together at the player.
class AI_Drone : public AI_Brain {
public:
    // --- Set by the template or the scene
    Ref<SceneObject> master;
    float minOrbit = 2, maxOrbit = 4;  // from the master
    float friction = 0.9f;             // share of the speed that is left after a step
    float accel = 1;
    Ref<SceneObject> bulletPrefab;
    float timeBetweenShots = 0.2f;  // seconds
    float dirMod = 1;               // -1: circles the other way round
    float stickyPower = 1;          // how firmly it takes its place

    // --- How it is
    int shotCount = 0;
    Vec3 startOffset{0};  // its place, from the master
    Vec3 velocity{0};

    /// `Attack` is a volley of four, `Shoot` one of two.
    bool SetState(AIState newState) override;

    void onStart() override;
    void onStep() override;

private:
    void act();
    void facePlayer();
    void comeBack();
    void orbit();
    void fire(int most);
    void shoot();
};

/// Sends its drones out against who comes in sight, one after the other.
class DroneMaster : public Component {
public:
    std::vector<Ref<AI_Drone>> drones;
    float firstPause = 0.5f, pause = 2.5f;  // seconds before the first one, and before the next

    void onStart() override;
    void onStep() override;

private:
    float timer = 0;
    std::size_t next = 0;
};
