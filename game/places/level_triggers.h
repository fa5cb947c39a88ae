#pragma once
#include "engine/engine.h"

/// Volumes of a level that do one small thing when the player comes in.

/// From here on, death leads back to this point.
class BackupForceSpawnPoint : public Component {
public:
    std::string spawnScene, spawnId;

    void onTriggerEnter(Collider& other) override;
};

/// Puts a player who has fallen out of the level back into it.
class BackupRespawnFixer : public Component {
public:
    Ref<SceneObject> absoluteSafeRespawnPosition;  // without it nothing happens
    float lowestPoint = -500;

    void onStep() override;
    void onTriggerEnter(Collider& other) override;

private:
    void putBack() const;
};

/// Shows or hides something: the floor above, for who comes down the stairs.
class UpstairsDownstairs : public Component {
public:
    bool on = false;
    Ref<SceneObject> theObject;

    void onTriggerEnter(Collider& other) override;
};
