#pragma once
#include "engine/audio/sound_name.h"
#include "game/core/save_key.h"
#include "game/places/arrival_place.h"

class ShortcutDoor;

/// A doorway that leads to a door of another level, or to one of the same level. Who arrives here
/// appears at the object's child 0; who goes in walks on to child 1.
class DoorTrigger : public Component, public ArrivalPlace {
public:
    /// Id of the door at which the player appears in the next level.
    static inline std::string& currentTargetDoor = Arrival::next.door;
    /// The player has been placed at a door in this arrival.
    static inline bool spawnedAtDoor = false;

    // --- Set by the scene.
    std::string doorId;
    bool defaultDoor = false;
    std::string sceneToLoad;  // empty: the way leads to `linkedLocalDoor`
    std::string targetDoor;   // id of the door there
    Ref<DoorTrigger> linkedLocalDoor;
    SaveKey destroyKey;  // once this is set, the door's parent is gone

    Colour fadeColor = Colour::black;
    float fadeOutTime = 0.5f, fadeInTime = 0.5f;  // seconds
    float walkSpeed = 0.2f;                       // of the walk into the door

    // What is heard of it; empty ones change nothing.
    SoundName soundEvent;
    std::string soundLevelArea;
    std::string soundProgressionState = "LevelProgress", soundLevelProgress;
    bool callSceneExitSoundEvent = true;

    /// Lets the player in.
    void Open();
    void Close();
    /// The player goes through, wherever he stands.
    void TakeThrough();
    /// From now on rooms fade again after an arrival.
    void ClearSpawnTimer();

    Claim claim(const Arrival& arrival) const override;
    void takeIn(const Arrival& arrival) override;

    void onCreate() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    void loadNextScene();
    void moveWithinLevel();
    void setSound() const;
    void goThrough();
    void arriveFromNeighbour();

    Ref<SceneObject> spawnPoint, walkToPoint;
    Ref<ShortcutDoor> parentDoor;  // that holds it, if any
    bool triggered = false;        // somebody is going in
    bool siteToSiteActive = false;
    int framesPassed = 0;
    float spawnTimer = 0.1f;  // seconds in which rooms don't fade
};
