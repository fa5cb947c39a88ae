#pragma once
#include "engine/engine.h"

class PlayerMovementControl;

/// A room in which the lord calls his doors, and where they may open.
class LordDoorRoom : public Component {
public:
    static inline Ref<LordDoorRoom> currentDoorRoom;  // where he is

    std::vector<Ref<SceneObject>> doorOpeningPoints;
    bool startRoom = false;  // he begins here

    Vec3 GetRandomDoorOpeningPoint() const;

    void onStart() override;
    void onDestroy() override;
};

/// A door of the lord's. The player who walks into it walks out of the other one, in another room.
/// Its first child is where he appears. It is shut while this component is off.
class LordDoor : public Component {
public:
    Ref<LordDoor> targetDoor;
    Colour fadeColor = Colour::black;
    float fadeOutTime = 0.5f, fadeInTime = 0.5f;  // seconds
    Ref<SceneObject> veil;                        // to be seen while it is open; may be none

    SceneObject* GetSpawnPoint() const { return object().child(0); }
    Vec3 GetSpawnPos() const;
    /// Into the door.
    Vec3 GetDirection() const;

    void onStart() override;
    void onEnable() override;
    void onDisable() override;
    void onStep() override;
    void onTriggerStay(Collider& other) override;

private:
    void carryOver();
    void letGo();

    Ref<PlayerMovementControl> playerMovement;
    bool triggered = false;         // he walks in
    bool endingTransition = false;  // he walks out of the other one
};
