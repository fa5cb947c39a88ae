#include "game/examples/straw_dummy.h"

#include "engine/render/particle_system.h"

COMPONENT(StrawDummy, Damageable, FIELDS(post, straw, blows))

bool StrawDummy::ReceiveDamage(float dmg, float poiseDmg, Vec3 originPos, Vec3 hitPos,
                               DamageType type, float hitForce) {
    if (!Damageable::ReceiveDamage(dmg, poiseDmg, originPos, hitPos, type, hitForce)) return false;
    constexpr float push = 7;
    constexpr int strawsLost = 24;
    ++blows;
    speed += unit(flat(hitPos - originPos)) * hitForce * push;
    straw->object().setPosition(hitPos);
    straw->emit(strawsLost);
    return true;
}

void StrawDummy::onStep() {
    constexpr float stiffness = 180, damping = 5;
    Damageable::onStep();
    speed -= (lean * stiffness + speed * damping) * Clock::stepTime;
    lean += speed * Clock::stepTime;
    post->setRotation(turnFrom(axis::up, axis::up + lean) * object().rotation());
}
