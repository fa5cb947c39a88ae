#pragma once
#include "engine/engine.h"

class HurlPot;
class MeshRenderer;
class ShortcutDoor;

/// A door that opens in the lord of doors' arena, hurls a pot at the player, or sends missiles for a
/// while, then shuts and is off. Each time it is switched on it does so again. It stands beside a
/// ShortcutDoor.
class ShooterDoor : public Component {
public:
    // --- Set by the template
    std::vector<Ref<SceneObject>> throwPrefabs;  // one of them is hurled
    Colour potStandardGlowColor;                 // of its glow; alpha 0: it keeps its own
    Ref<HurlPot> missilePrefab;                  // with one it sends missiles instead
    float maxMissileTime = 5;                    // seconds
    float timeBetweenMissiles = 0.75f;

    // --- How it is
    float trackingTime = 0;  // seconds for which what it hurls follows the player
    float shootDelay = 0;    // seconds until it shoots by itself

    void Shoot();
    /// The first missile comes later, by so many intervals.
    void SetOffset(float v) { offset = timeBetweenMissiles * v; }
    void SetTrackingTime(float t) { trackingTime = t; }
    void DelayShoot(float t) { shootDelay = t; }
    /// What it has hurled is gone.
    void ForceDestroy();
    /// Shuts, and nothing more comes out of it.
    void CallOff();

    void onStart() override;
    void onFrame() override;

private:
    void hurl();
    void hurl(HurlPot& pot);
    void fireMissiles(float time);
    void fireMissile();
    void close();
    void showPotGlow(float time);

    Ref<ShortcutDoor> mainDoor;
    bool begin = false;      // it has been opened
    float destroyTimer = 0;  // seconds until it is off
    float missileTimer = 0, shootMissileTimer = 0, offset = 0;
    Ref<SceneObject> lastThrown;
    Ref<MeshRenderer> potMesh;
    float potMeshGlowTime = 0;  // from 1 down
};

/// Opens a row of them, one after the other, up to the last.
class LodShooterDoorUpdater : public Component {
public:
    std::vector<Ref<ShooterDoor>> shooterDoors;
    std::vector<Ref<SceneObject>> deactivateThese;  // whenever a door opens

    int shooterDoorIndex = 0;  // the next one
    bool shooterDoorsPhase = false;

    void Anim_SpawnShooterDoor();
    void stopShooterDoors();
    /// The doors are gone, and so is this.
    void StopAll();

    void onFrame() override;

private:
    void spawnShooterDoor();
    float shooterDoorsTimer = 0;
};
