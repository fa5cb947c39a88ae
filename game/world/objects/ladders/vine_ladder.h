#pragma once
#include "game/actors/damageable.h"
#include "game/core/button_target.h"

class Animator;
class BaseLock;

/// A vine that whips up when it is struck, and takes along the player who stands close to it. Its
/// clip says when he is at the top, and when it is back.
class VineLadder : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> moveBone;  // carries the player
    Vec3 offset{0};             // from there to him

    bool locked = false;  // by the lock on its object
    bool moving = false;  // it whips
    bool movePlayer = false;

    /// Always true.
    bool ReceiveDamage(const Hit& hit) override;
    // The clip says so.
    void EndWhip();       // he steps off backwards
    void EndAnimation();  // it can be struck again

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;
    void onDisable() override;

private:
    bool isHeld() const;
    void takePlayer();
    void carryPlayer();
    bool letGo();
    void followLock();
    Ref<Animator> anim;
    Ref<BaseLock> theLock;
    Vec3 grabStart{0};  // where the player stood
    float grabTween = 0;
};

/// Lets the player work the vine on its object with "Action", too, as he does with any ladder.
class VineLadderGrip : public ButtonTarget {
public:
    Ref<SceneObject> prompt;  // its area; off while the vine is locked

    void Trigger() override;

    void onStart() override;
    void onFrame() override;

private:
    Ref<VineLadder> vine;
};
