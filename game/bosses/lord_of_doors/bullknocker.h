#pragma once
#include "game/world/signals/base_lock.h"

class Animator;
class BoxCollider;
class Drawable;
class ParticleSystem;

/// A door that appears in the air and drops. Once it has landed and is released, a ghostly bull
/// bursts out of it and runs across the room, as its clip says, and hurts whoever is in its way.
class Bullknocker : public Component {
public:
    // --- Set by the scene
    float delay = 0;     // seconds before the door shows
    float runDelay = 0;  // from the release to the run

    // --- Set by the template
    std::vector<Ref<Drawable>> door, bull;
    float glowMax = 2;
    Ref<BoxCollider> dmgBox;    // the bull's
    Ref<BoxCollider> solidBox;  // the door's, while it stands
    Ref<SceneObject> rootBone;  // where it is heard

    bool isTriggered = false;  // released

    void Trigger() { isTriggered = true; }
    void DoActivateTrigger();
    /// Told by its clip: the door has landed.
    void Anim_Land();

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void startRun();
    void setDissolve(const std::vector<Ref<Drawable>>& meshes, float dissolve, float glow) const;
    void sound(std::string_view name) const;
    void rumble(float strength, float falloff) const;

    Ref<Animator> anim;
    Ref<ParticleSystem> particles;
    float fadeIn = 0;     // of the door, from 0 to 1
    float startMove = 0;  // what is left of the bull's, from 1 to 0
    bool playedFadeSound = false, finishedDrop = false;
    bool doneTrigger = false;  // it runs
    bool canDamage = false;
};

/// Releases a group of them.
class BullknockerSpawn : public BaseLock {
public:
    std::vector<Ref<Bullknocker>> bull;

    bool done = false;

    void doUnlock() override;
    /// The player has fallen off the level: those that run are gone, so that they don't wait for him.
    void DeathPlaneTriggered();
};
