#pragma once
#include "game/world/objects/traps/trap.h"

class Body;
class TurnTrapDamage;

/// A blade that turns by a quarter, again and again. Its body is a child.
class TurnTrap : public Trap {
public:
    // Set by the scene.
    Curve tweenCurve;           // how a quarter turn begins and ends
    float timePerRotation = 1;  // seconds

    void StartTrap() override;

    void onStart() override;
    void onStep() override;

private:
    void turnTo(float yaw);

    Ref<Body> body;
    Ref<TurnTrapDamage> trapDamage;
    float angle = 0;  // where the present quarter began
    float tween = 0;
};

/// The side of a turning blade that hurts.
class TurnTrapDamage : public Component {
public:
    bool on = false;

    void SetState(bool isOn) { on = isOn; }

    void onCollisionEnter(const Collision& collision) override { hurt(collision); }
    void onCollisionStay(const Collision& collision) override { hurt(collision); }

private:
    void hurt(const Collision& collision) const;
};
