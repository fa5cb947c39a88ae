#pragma once
#include "game/world/objects/platforms/platform_fall.h"
#include "game/world/signals/base_lock.h"

/// Drops away for good when its lock opens before the player's eyes. In later visits it is there.
class DropPlatform : public BaseLock {
public:
    // Set by the scene.
    PlatformFall fall;
    float killTime = 5;  // seconds until it is gone

    void doUnlock() override;

    void onStep() override;

private:
    bool dropped = false;
};
