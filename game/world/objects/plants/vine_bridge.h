#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class BoxCollider;
class Collider;

/// Vines that grow across a gap, one after the other, when the lock opens. Once the last one is
/// there, the box collider on its object carries whoever walks over them.
class VineBridge : public BaseLock {
public:
    Ref<Collider> disableCollider;  // stops whoever would fall, until then; set by the scene

    int count = 0;  // vines that have grown

    void forceOpen() override;
    void doUnlock() override;

    void onEnable() override;
    void onStart() override;
    void onStep() override;

private:
    void findVines();
    void grow(std::size_t index) const;
    void standGrown() const;
    void carry(bool on) const;
    void endHint() const;
    std::vector<Ref<Animator>> vines;
    Ref<BoxCollider> box;  // the walkway
    float delay = 0;       // seconds until the next vine
};
