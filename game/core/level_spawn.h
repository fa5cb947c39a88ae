#pragma once
#include "engine/engine.h"

/// A point of a level at which the player appears when the spawn id names it.
class LevelSpawn : public Component {
public:
    /// The id that spawn points answer to; outlives the scenes.
    static inline std::string currentSpawnID;

    std::string spawnID;  // empty: any arrival
    bool forcePosition = false;
    bool justStarted = false;

    void onCreate() override;
    void onStep() override;
};
