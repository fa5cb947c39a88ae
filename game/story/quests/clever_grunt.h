#pragma once
#include "game/world/signals/base_lock.h"

class Animator;

/// Somebody who is trapped until his keys are unlocked. On the next visit he is gone.
class CleverGrunt : public BaseLock {
public:
    Ref<SceneObject> textTrapped, textFree;  // what he has to say, before and after

    void forceOpen() override;
    void doUnlock() override;

    void onEnable() override;
};
