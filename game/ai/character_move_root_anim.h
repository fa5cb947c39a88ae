#pragma once
#include "game/actors/movement/character_movement_control.h"

class Animator;

/// The movement of an enemy whose clips carry him: input sets the pace of his walk and turns him.
class CharacterMoveRootAnim : public CharacterMovementControl {
public:
    // Set by the scene.
    float turningTime = 1;       // seconds; smaller turns faster
    float randomisedRange = 0;   // how much faster or slower than others, as a share
    float footDownModifier = 1;  // turns so much faster while a foot is on the ground

    float speed = 0;  // of the walk; goes to the animator
    bool footUp = true;

    void TakeMovementInput(Vec3 inputVector, float accelMulti) override;
    void Decelerate(float rate);
    void Stop();
    void TurnTorwards(Vec3 p);
    /// Told by the clips: 0 when a foot comes down.
    void FootUp(int value) { footUp = value != 0; }

    void onStart() override;
    void onFrame() override {}  // instead of CharacterMovementControl's: only input turns him
    void onEnable() override;
    void onDisable() override;

protected:
    void applyVelocity(Vec3 v, bool force) override;
    void lookDirection(Vec3 dir);
    void gainSpeed();
    void loseSpeed(float rate);
    void showSpeed();

    Ref<Animator> anim;
};

/// The same for an enemy whose brain drives the animator.
class SpiderMovementControl : public CharacterMoveRootAnim {
public:
    void TakeMovementInput(Vec3 inputVector, float accelMulti) override;
};
