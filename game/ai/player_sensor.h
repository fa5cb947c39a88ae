#pragma once
#include "engine/engine.h"

/// Knows whether the player stands in its trigger, and where to aim then.
class PlayerSensor : public Component {
public:
    Ref<SceneObject> target;
    bool active = false;  // he is inside

    Vec3 GetTarget() const { return target ? target->position() : object().position(); }

    void onTriggerEnter(Collider& other) override;
    void onTriggerExit(Collider& other) override;
};

/// Asks several sensors for their enemy. They come with him and stay in the room where he appears.
class AI_PlayerNodeTracker : public Component {
public:
    std::vector<Ref<PlayerSensor>> nodes;  // none: those below the object

    void SetNodesExternal(const std::vector<Ref<PlayerSensor>>& sensors);
    bool PlayerIsInSensor() const { return activeSensor() != nullptr; }
    /// That of the first sensor with the player in it; else the enemy's own position.
    Vec3 GetTarget() const;

    void onStart() override;

private:
    void leaveInRoom();
    const PlayerSensor* activeSensor() const;
};
