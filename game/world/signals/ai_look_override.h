#pragma once
#include "game/world/signals/base_lock.h"

class AILookAtIK;

/// Lets characters stare at something for a while when it opens, once.
class AILookOverride : public BaseLock {
public:
    std::vector<Ref<AILookAtIK>> lookIk;
    Ref<SceneObject> tempTarget;  // what they stare at
    float lookTime = 0;           // seconds

    void doUnlock() override;
    void onStart() override;
    void onFrame() override;

private:
    /// What a character did before.
    struct Before {
        Ref<AILookAtIK> look;
        Ref<SceneObject> target;
        bool alwaysLookAtPlayer = false;
        float range = 0;
    };
    std::vector<Before> staring;
    float timer = 0;
    bool didUnlock = false;
};
