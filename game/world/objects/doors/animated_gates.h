#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class Body;
class ParticleSystem;

/// Gates that open by a clip, once and for good.

/// The bars before the forest.
class IronGate_Forest : public BaseLock {
public:
    void doUnlock() override;

    void onStart() override;

private:
    Ref<Animator> anim;
};

/// Its wheel flies off while it opens.
class VaultDoor : public BaseLock {
public:
    // Set by the scene.
    Ref<Body> wheelObj;
    Ref<ParticleSystem> particles;

    void forceOpen() override;
    void doUnlock() override;

    void Anim_PopWheel();  // called by the door's clip

    void onStart() override;

private:
    Ref<Animator> anim;
};
