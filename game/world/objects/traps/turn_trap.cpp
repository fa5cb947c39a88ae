/*
 * Turns a blade by a quarter for each start and switches its harmful side along with it. angle
 * keeps the yaw at which the quarter began and tween the share of its time that has passed. At the
 * end the trap stops itself, and Trap::onStep() starts the next quarter if the keys allow it.
 */
#include "game/world/objects/traps/turn_trap.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "game/actors/damageable.h"

COMPONENT(TurnTrap, Trap, FIELDS(tweenCurve, timePerRotation))
COMPONENT(TurnTrapDamage, Component, FIELDS(on))

void TurnTrap::onStart() {
    need(*this, body);
    angle = object().eulerAngles().y;
    trapDamage = object().getInChildren<TurnTrapDamage>();
}

void TurnTrap::StartTrap() {
    if (isActive) return;
    Trap::StartTrap();
    if (trapDamage) trapDamage->SetState(true);
    if (tween >= 1) tween = 0;  // else its end key stopped it on the way, and it goes on from there
}

void TurnTrap::onStep() {
    constexpr float quarter = 90;
    Trap::onStep();
    if (!isActive || tween >= 1) return;
    float turned = tweenCurve(tween) * quarter;
    tween += Clock::stepTime / timePerRotation;
    if (tween >= 1) {
        tween = 1;
        StopTrap();
        // A quarter that began at 270 ends at 360, which becomes 0. turned is cleared because
        // angle already holds the whole quarter, so the blade lands exactly, whatever the curve's
        // last value.
        angle = repeat(angle + quarter, 360);
        turned = 0;
        if (trapDamage) trapDamage->SetState(false);
    }
    turnTo(angle + turned);
}

void TurnTrap::turnTo(float yaw) {
    body->moveTo(body->object().position(), turnAbout(axis::up, yaw));
}

void TurnTrapDamage::hurt(const Collision& collision) const {
    constexpr float damage = 3;
    Damageable* struck = Damageable::of(&collision.other);
    // A lasting touch comes here too, so someone who already leans on the blade is hurt once it is
    // switched on.
    if (!on || !struck || struck->object().tag == "Bumper") return;
    struck->ReceiveDamage({.damage = damage,
                           .poise = damage,
                           .from = collision.contacts[0].point,
                           .at = struck->object().position()});
}
