#pragma once
#include "game/places/arrival_place.h"

class Timeline;

/// The point of a level at which the player appears when no door is meant.
class LevelSpawn : public Component, public ArrivalPlace {
public:
    /// The id that spawn points answer to in the next arrival.
    static inline std::string& currentSpawnID = Arrival::next.spawnId;

    // Set by the scene.
    std::string spawnID;         // empty: any arrival
    bool forcePosition = false;  // also whoever would come out of the level's default door
    bool spawnInjuredFalling = false;
    Ref<Timeline> timeline;    // shows the arrival; the camera waits there
    bool tempRespawn = false;  // death leads back here, for as long as the level is open

    virtual void spawnHere() {}

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onCreate() override;
    void onStep() override;

private:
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
    static void ForgetRun() { spawnedBefore = spawnedFullyBefore = false; }
    void spawnHere() override;
    void takeIn(const Arrival& arrival) override;

    void onStep() override;
    void onFrame() override;

private:
    void beginGame();
    void lieDown();
    void showText();
    void getUp();

    static inline bool spawnedBefore = false, spawnedFullyBefore = false;
    bool playerOnFloor = false;  // from the next frame on
    float textTimer = 0;         // seconds until the text
    float despawnTimer = 0;      // until it goes
    bool playerUp = false;
};
