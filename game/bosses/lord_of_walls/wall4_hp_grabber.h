#pragma once
#include "engine/engine.h"

/// A hand that takes the last block from the player's health on the display, and drops it into the
/// arena.
class Wall4HpGrabber : public Component {
public:
    Ref<SceneObject> bone;            // the hand; no clip moves it
    Ref<SceneObject> hpPickupPrefab;  // none: the health is lost
    float grabTime = 1;               // seconds until it is there

    void StartGrab();
    /// Until it has the block; the way back doesn't count.
    bool IsGrabbing() const { return grabbing; }
    void OnDeath();

    void onStart() override;
    void onFrame() override;
    void onDisable() override;

private:
    void reach(float time);
    void shake(SceneObject* block);
    void steal();
    void comeBack(float time);
    void dropHp();
    Vec3 home() const;

    Vec3 startPos{0};         // where the hand belongs on him
    Vec3 endPos{0};           // where its way back began
    Ref<SceneObject> seized;  // the block that it holds
    Vec3 initialHpPos{0};     // where that belongs
    float grabTween = 0;
    bool grabbing = false, returning = false;
    bool shouldDropHP = false;
};

/// Gives the player one health.
class HpPickup : public Component {
public:
    static inline Ref<HpPickup> instance;

    Ref<SceneObject> pickupPrefab;  // the effect when it is taken; may be none

    void onCreate() override { instance = this; }
    void onTriggerEnter(Collider& other) override;
};
