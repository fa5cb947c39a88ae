#pragma once
#include "engine/engine.h"
#include "game/core/arrival.h"

/// A component at which the player can appear. Those that are off aren't asked.
class ArrivalPlace {
public:
    /// Why a place is meant. The first of these counts, and of two equal ones the later place in
    /// the level's file.
    enum class Claim {
        spawnId,      // the run or the record names it: after a fall or a cutscene
        door,         // the door by which he left names it
        savedDoor,    // the record names it: he begins there, after death, too
        forced,       // it takes everybody else
        defaultDoor,  // somebody tries the level
        ownSpawn,     // the level's spawn point
        anySpawn,     // one that waits for somebody else
        none
    };
    virtual Claim claim(const Arrival& arrival) const = 0;
    /// The player appears here; if there is none yet, the next one does.
    virtual void takeIn(const Arrival& arrival) = 0;

    /// Asks all places that are there, and lets the one that is meant take him in. None if the
    /// level has no place at all.
    static ArrivalPlace* takePlayerIn(const Arrival& arrival);

protected:
    ~ArrivalPlace() = default;
};
