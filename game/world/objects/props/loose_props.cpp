/*
 * Gives props simple reactions to physics and blows. ImpactPhysics turns the speed of a collision
 * into a shake and one sound, Bouyant steers its body's vertical speed around a water line on each
 * step, and DamageableAnimTrigger answers accepted damage with an animation.
 */
#include "game/world/objects/props/loose_props.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/collision.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ImpactPhysics, Component, FIELDS(impactSoundEvent, screenShakeX, screenShakeY))
COMPONENT(Bouyant, Component,
          FIELDS(moveAwayFromPoint, waterLevel, tolerance, accel, gravity, friction))
COMPONENT(DamageableAnimTrigger, DamageableCharacter, FIELDS(anim, animTrigger))

void ImpactPhysics::onCollisionEnter(const Collision& collision) {
    constexpr float stepsPerSpeed = 0.5f, strongest = 10;
    const float speed = glm::length(collision.relativeVelocity);
    // Cutting to a whole number drops impacts slower than 2. A speed of 30 shakes for 15 steps,
    // while its power stays at 10.
    const int steps = int(speed * stepsPerSpeed);
    if (steps <= 0) return;
    logInfo("CollisionForce: ", speed);
    const float power = std::min(speed, strongest);
    ScreenShake::ShakeXY(power * screenShakeX, power * screenShakeY, steps, 0, &object());
    if (impactSoundEvent.empty() || std::exchange(playedSound, true)) return;
    SoundEngine::Event(impactSoundEvent, &object());
}

void Bouyant::onStart() {
    constexpr float roll = 0.6f;  // radians a second
    need(*this, body, waterLevel);
    if (!moveAwayFromPoint) return;
    body->setVelocity(unit(object().position() - moveAwayFromPoint->position()));
    const auto turn = [] { return chance().range(-roll, roll); };
    body->setAngularVelocity({turn(), turn(), turn()});
}

// From the line down to tolerance below it neither push acts, and only the spin is calmed. With
// accel 1 and friction 0.95 the speed upwards levels off at 19, as (19 + 1) * 0.95 = 19.
void Bouyant::onStep() {
    constexpr float calm = 0.9f;
    const float height = object().position().y, line = waterLevel->position().y;
    Vec3 velocity = body->velocity();
    if (height < line - tolerance)
        velocity.y += accel;
    else if (height > line)
        velocity.y -= gravity;
    else
        body->setAngularVelocity(body->angularVelocity() * calm);
    velocity.y *= friction;
    body->setVelocity(velocity);
}

bool DamageableAnimTrigger::ReceiveDamage(const Hit& hit) {
    // A blow the base class refuses leaves animation and collider alone.
    if (!DamageableCharacter::ReceiveDamage(hit)) return false;
    if (anim) anim->setTrigger(animTrigger);
    if (auto* collider = object().get<Collider>()) collider->setEnabled(false);
    return true;
}
