#pragma once
#include "engine/engine.h"

class Timeline;

/// A point of a level at which the player appears when the spawn id names it.
class LevelSpawn : public Component {
public:
    /// The id that spawn points answer to; outlives the scenes.
    static inline std::string currentSpawnID;

    // Set by the scene.
    std::string spawnID;         // empty: any arrival
    bool forcePosition = false;  // whatever the id says
    bool spawnInjuredFalling = false;
    Ref<Timeline> timeline;    // shows the arrival; the camera waits there
    bool tempRespawn = false;  // death leads back here, for as long as the level is open

    virtual void spawnHere() {}

    void onCreate() override;
    void onStart() override;
    void onStep() override;

private:
    static bool nobodyElsePlaces();
    void openPlayerScene();
    void place();
    void holdCamera() const;

    bool justStarted = false;
};

/// A spawn point that becomes the save's as soon as the player comes near. A new game may begin at
/// one: the hero lies on the floor, a text appears, he gets up.
class RespawnDoor : public LevelSpawn {
public:
    Ref<SceneObject> spawnText;  // set by the scene

    /// The intro is over, or this run began without it.
    static bool HasSpawnedBefore() { return spawnedFullyBefore; }
    void spawnHere() override;

    void onCreate() override;
    void onStep() override;
    void onFrame() override;

private:
    void lieDown();
    void showText();
    void getUp();

    static inline bool spawnedBefore = false, spawnedFullyBefore = false;
    bool playerOnFloor = false;  // from the next frame on
    float textTimer = 0;         // seconds until the text
    float despawnTimer = 0;      // until it goes
    bool playerUp = false;
};
