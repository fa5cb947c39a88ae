#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class BoxCollider;

/// Vines that block the way and draw back one after another when the lock opens. The box collider
/// on its object is what blocks; each animator below it is a vine.
class VineGate : public BaseLock {
public:
    float vineDelay = 0.25f;  // seconds from one vine to the next; set by the scene

    void forceOpen() override;
    void doUnlock() override;
    void doLock() override;

    void onEnable() override;
    void onStart() override;
    void onFrame() override;

private:
    struct Vine {
        Ref<Animator> anim;
        float delay = 0;  // seconds until it opens
    };
    static void show(const Vine& vine, bool isOpen);
    bool blocks() const;
    std::vector<Vine> vines;
    Ref<BoxCollider> box;
};
