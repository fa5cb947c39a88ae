#include "game/actors/bullet.h"

#include "engine/physics/body.h"

COMPONENT(Bullet, Component, FIELDS(damage, damageType, shootSpeed))

void Bullet::ChangeDirection(Vec3 newDir, float multiplier) {
    constexpr float slowest = 20;
    shootVector = unit(flat(newDir));
    speed = std::max(speed, slowest);
    if (auto* body = object().get<Body>()) body->setVelocity(shootVector * speed * multiplier);
}
