/*
 * Treats the post as a damped spring: an accepted blow adds speed, and onStep pulls the lean back
 * to upright.
 */
#include "game/examples/straw_dummy.h"

#include "engine/render/particle_system.h"

COMPONENT(StrawDummy, Damageable, FIELDS(post, straw, blows))

bool StrawDummy::ReceiveDamage(const Hit& hit) {
    if (!Damageable::ReceiveDamage(hit)) return false;
    constexpr float push = 7;
    constexpr int strawsLost = 24;
    ++blows;
    speed += unit(flat(hit.at - hit.from)) * hit.force * push;
    straw->object().setPosition(hit.at);
    straw->emit(strawsLost);
    return true;
}

void StrawDummy::onStep() {
    constexpr float stiffness = 180, damping = 5;
    Damageable::onStep();
    // The speed changes before the lean uses it, which keeps the spring steady. One swing to and
    // fro takes about 0.47 seconds (2π/√180).
    speed -= (lean * stiffness + speed * damping) * Clock::stepTime;
    lean += speed * Clock::stepTime;
    post->setRotation(turnFrom(axis::up, axis::up + lean) * object().rotation());
}
