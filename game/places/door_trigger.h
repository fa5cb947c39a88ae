#pragma once
#include "engine/audio/sound_name.h"
#include "engine/engine.h"
#include "game/core/save_key.h"

class ShortcutDoor;

/// A doorway that leads to a door of another level, or to one of the same level. Who arrives here
/// appears at the object's child 0; who goes in walks on to child 1.
class DoorTrigger : public Component {
public:
    // These outlive the scenes that a door connects.
    /// Id of the door at which the player appears in the next level; "_debug" asks for the
    /// level's default door.
    static inline std::string currentTargetDoor;
    static constexpr std::string_view anyDoor = "_debug";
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
    /// From now on rooms fade again after an arrival.
    void ClearSpawnTimer();

    void onCreate() override;
    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    bool isMeant() const;
    void place();
    void loadNextScene();
    void moveWithinLevel();
    void setSound() const;
    void goThrough();
    void arriveFromNeighbour();

    Ref<SceneObject> spawnPoint, walkToPoint;
    Ref<ShortcutDoor> parentDoor;  // that holds it, if any
    bool retryInStart = false;     // the player isn't there yet
    bool triggered = false;        // somebody is going in
    bool siteToSiteActive = false;
    int framesPassed = 0;
    float spawnTimer = 0.1f;  // seconds in which rooms don't fade
};
