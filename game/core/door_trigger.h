#pragma once
#include <string>

/// A door between levels. These values outlive the scenes that they connect.
class DoorTrigger {
public:
    /// Id of the door at which the player appears in the next level; "_debug" asks for the
    /// level's default door.
    static inline std::string currentTargetDoor;
    /// The player has been placed at a door in this arrival.
    static inline bool spawnedAtDoor = false;
};
