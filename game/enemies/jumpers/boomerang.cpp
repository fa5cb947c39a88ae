/*
 * Steers a thrown boomerang by its phase. Each physics step first looks whether the thrower is
 * still there, then for a wall, then moves it as the phase demands, and last puts the dust on the
 * floor below; the frames only spin it. Throw has to come before the first step, for without a
 * thrower it shrinks away.
 */
#include "game/enemies/jumpers/boomerang.h"

#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/core/scripts/switching.h"
#include "game/core/solids.h"

COMPONENT(Boomerang, Component, FIELDS(waitTime, spinSpeed, maxDistance, throwSpeed, killCurve))

void Boomerang::onStart() { need(*this, body, particles); }

void Boomerang::Throw(SceneObject& from, Vec3 to, float initialAngle) {
    phase = BoomerangePhase::Thrown;
    spinAngle = initialAngle;
    startPos = object().position();
    timer = 0;
    returnToTransform = &from;
    // Fetched here too, so that a throw does not depend on onStart having run.
    body = object().get<Body>();
    body->setVelocity(unit(flat(to - startPos)) * throwSpeed);
    spin();
}

void Boomerang::onFrame() {
    constexpr float wholeTurn = 360;
    spinAngle = repeat(spinAngle + Clock::frameTime() * wholeTurn * spinSpeed, wholeTurn);
    spin();
}

void Boomerang::spin() { object().setLocalRotation(turnAbout(axis::up, spinAngle)); }

// --- Its way

void Boomerang::onStep() {
    // Set anew in each step, whatever the phase was: so comeBack never reaches for a thrower who
    // is gone.
    if (!returnToTransform) phase = BoomerangePhase::None;
    turnBackAtWall();
    fly();
    dropDust();
}

void Boomerang::fly() {
    constexpr float braking = 0.95f;  // a step
    switch (phase) {
        case BoomerangePhase::Thrown:
            // Measured over the ground from where it was thrown; height does not count.
            if (length(flat(object().position() - startPos)) > maxDistance)
                phase = BoomerangePhase::Hover;
            return;
        case BoomerangePhase::Hover:
            // Loses a twentieth of its speed a step, so about half is left after 14 steps.
            body->setVelocity(body->velocity() * braking);
            timer += Clock::stepTime;
            if (timer >= waitTime) phase = BoomerangePhase::Returning;
            return;
        case BoomerangePhase::Returning: return comeBack();
        case BoomerangePhase::None: return vanish();
    }
}

/// Only on its way out: home it finds through everything.
void Boomerang::turnBackAtWall() {
    constexpr float stillFlies = 0.1f, reach = 2;
    const bool flies = phase == BoomerangePhase::Thrown || phase == BoomerangePhase::Hover;
    const Vec3 velocity = body->velocity();
    // Hardly moving, it has no direction in which to look for a wall.
    if (!flies || length(velocity) <= stillFlies) return;
    if (!findSolid(object().position(), velocity, reach)) return;
    phase = BoomerangePhase::Returning;
    // Starts home from rest; otherwise its old speed would carry it on into the wall.
    body->setVelocity(Vec3(0));
}

void Boomerang::comeBack() {
    constexpr float pull = 20, friction = 0.98f, caught = 3, dustTime = 3;
    const Vec3 way = flat(returnToTransform->position() - object().position());
    // The pull bends its way towards the thrower, friction wears off what leads past him, and
    // throwSpeed caps the result.
    Vec3 velocity = (body->velocity() + unit(way) * pull * Clock::stepTime) * friction;
    if (length(velocity) > throwSpeed) velocity = unit(velocity) * throwSpeed;
    body->setVelocity(velocity);
    if (length(way) >= caught) return;
    returnToTransform->send("MSG_BoomReturn");
    // Let go before the boomerang is destroyed, so that the dust already in the air can settle for
    // three more seconds.
    particles->object().setParent(nullptr);
    particles->stop();
    if (auto* deletion = particles->object().get<TimedDelete>()) {
        deletion->timer = dustTime;
        deletion->setEnabled(true);
    }
    object().destroy();
}

void Boomerang::vanish() {
    killTween += Clock::stepTime;
    object().setLocalScale(Vec3(killCurve(killTween)));
    if (killTween >= 1) object().destroy();
}

void Boomerang::dropDust() const {
    constexpr float deepest = 3;
    // comeBack may have ended it in this very step, and the dust is then no longer its own to
    // move.
    if (object().isDoomed()) return;
    if (const auto floor = findSolid(object().position(), -axis::up, deepest))
        particles->object().setPosition(floor->point);
}

// --- Its harm

void Boomerang::onTriggerEnter(Collider& other) {
    Damageable* struck = other.object().tag == "Player" ? Damageable::of(&other) : nullptr;
    // Without a thrower there is no origin to give the blow, so a vanishing one does no harm.
    if (!struck || !returnToTransform) return;
    struck->ReceiveDamage(
        {.poise = 2, .from = returnToTransform->position(), .at = object().position()});
}
