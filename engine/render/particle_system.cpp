/*
 * Emits, moves and draws particles, which live in world space or in the object's own, depending on
 * `inWorld`. Each frame is split into short steps: advance() ages and moves the particles, removes
 * the dead and then emits new ones. Collisions in those steps only collect contacts; report()
 * passes them on after the last step, because the receivers may destroy objects or this system.
 * Drawing turns each particle into a mesh or a square of four points.
 */
#include "engine/render/particle_system.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/physics/physics.h"
#include "engine/render/draw_list.h"
#include "engine/render/scenery.h"

RECORD(ParticleSystem::Burst, FIELDS(time, count))
COMPONENT(ParticleSystem, Drawable,
          FIELDS(playsAtOnce, loops, startsFull, duration, startDelay, rate, ratePerUnit, bursts,
                 maxParticles, simulationSpeed, seed, shape, shapeRadius, shapeAngle, shapeSize,
                 lifetime, speed, size, angle, spin, startColour, otherStartColour, sizeOverLife,
                 alphaOverLife, endColour, gravity, drag, wind, turbulence, attractor, attraction,
                 inWorld, facing, stretch, mesh, collidesWith, collisionPlanes, bounce,
                 diesOnCollision, collisionRadius) CALLS(play, pause))

COMPONENT(ParticleForceField, Component, FIELDS(range, gravity))

void ParticleForceField::joinWorld() { scenery().forceFields.push_back(this); }
// move() follows the raw pointers in this list, so a field has to leave it in time.
void ParticleForceField::leaveWorld() { std::erase(scenery().forceFields, this); }

void FieldTraits<Range>::read(Range& field, const Json& from, FieldSource& source) {
    if (from.isNumber()) return void(field = {from.toFloat(), from.toFloat()});
    const Json::List& two = from.list();
    if (two.size() != 2 || !two[0].isNumber() || !two[1].isNumber())
        return source.wrong("a number, or the least and the most: [1, 2]", from);
    field = {two[0].toFloat(), two[1].toFloat()};
}

void FieldTraits<Range>::print(const Range& field, std::string& to) {
    text::append(to, Vec2(field.min, field.max));
}

// --- Operations

void ParticleSystem::play() {
    // Otherwise `ratePerUnit` would emit for the whole distance covered while the system was
    // stopped.
    lastPlace = physics::drawnPose(object()).position;
    playing = true;
    // After a pause, time and particles go on from where they were.
    if (std::exchange(paused, false)) return;
    // The delay is negative time, during which emitFor emits nothing.
    time = -startDelay;
    if (!startsFull || !loops) return;
    constexpr int steps = 100;
    // Runs through one longest lifetime beforehand, so that the first frame looks like a system
    // long at work: 5 seconds become 100 steps of 0.05. Contacts from this run are dropped.
    for (int i = 0; i < steps; ++i) advance(lifetime.max / steps);
    allContacts.clear();
}

void ParticleSystem::stop(bool alsoClear) {
    playing = paused = false;
    if (alsoClear) clear();
}

// Has no effect on a stopped system, whose last particles go on living.
void ParticleSystem::pause() { paused = playing; }

void ParticleSystem::emit(int count) {
    for (int i = 0; i < count && int(particles.size()) < maxParticles; ++i)
        particles.push_back(makeParticle());
}

void ParticleSystem::emit(const Particle& particle) {
    if (int(particles.size()) < maxParticles) particles.push_back(particle);
}

void ParticleSystem::emitAt(Vec3 place, Vec3 velocity) {
    Particle particle = makeParticle();
    particle.place = inWorld ? place : object().pointToLocal(place);
    particle.velocity = inWorld ? velocity : object().directionToLocal(velocity);
    emit(particle);
}

// --- Emission

Random& ParticleSystem::chances() {
    // Seeded at first use. A fixed seed repeats the same sequence, 0 takes a new one.
    if (!std::exchange(seeded, true))
        own.seed(seed ? std::uint64_t(seed) : std::uint64_t(chance().range(1, 1 << 30)));
    return own;
}

// The order of the random draws is part of the result: adding or moving one changes the look of
// effects with a fixed seed.
ParticleSystem::Particle ParticleSystem::makeParticle() {
    Random& random = chances();
    Vec3 place{0}, way = axis::forward;
    switch (shape) {
        case Shape::point: break;
        case Shape::sphere:
        case Shape::hemisphere:
            way = random.onSphere();
            if (shape == Shape::hemisphere) way.z = std::abs(way.z);
            place = way * shapeRadius * random.value();
            break;
        case Shape::cone: {
            const Vec2 out = random.insideCircle();
            place = Vec3(out * shapeRadius, 0);
            // The same offset sets place and direction, so particles from the rim lean out by the
            // full angle and those from the centre fly straight. The limit of 89 keeps the tangent
            // finite.
            way = unit(Vec3(out * std::tan(glm::radians(std::min(shapeAngle, 89.0f))), 1));
            break;
        }
        case Shape::box:
            place =
                Vec3(random.value(), random.value(), random.value()) * shapeSize - shapeSize * 0.5f;
            break;
        case Shape::circle: {
            const float angle = random.range(0.0f, 6.2831853f);
            way = {std::cos(angle), std::sin(angle), 0};
            place = way * shapeRadius;
            break;
        }
    }
    Particle particle;
    // Ages are divided by the lifetime, so it must not be 0.
    particle.lifetime = std::max(random.range(lifetime.min, lifetime.max), 1e-3f);
    particle.size = random.range(size.min, size.max);
    particle.angles.z = random.range(angle.min, angle.max);
    particle.spin = random.range(spin.min, spin.max);
    particle.colour = blend(startColour, otherStartColour, random.value());
    const float quick = random.range(speed.min, speed.max);
    particle.place = place;
    if (inWorld) {  // starts at the object's interpolated pose
        const Vec3 shift = physics::drawnPose(object()).position - object().position();
        particle.place = object().pointToWorld(place) + shift;
    }
    particle.velocity = (inWorld ? object().directionToWorld(way) : way) * quick;
    return particle;
}

void ParticleSystem::emitFor(float seconds) {
    const float before = time;
    time += seconds;
    const Vec3 here = physics::drawnPose(object()).position;
    const float moved = distance(here, std::exchange(lastPlace, here));
    if (time < 0) return;

    // Only time after the delay counts. Fractions are carried over: at a rate of 20, steps of 1/30
    // second owe 0.67, then 1.33, which emits one and keeps 0.33.
    owed += rate * std::min(seconds, time) + ratePerUnit * moved;
    const int due = int(owed);
    owed -= float(due);
    emit(due);
    // The start is included and the end isn't, so a burst on the border of two steps fires once.
    const auto burstBetween = [&](float from, float to) {
        for (const Burst& burst : bursts)
            if (burst.time >= from && burst.time < to) emit(burst.count);
    };
    burstBetween(before, time);
    if (time < duration) return;
    if (loops && duration > 0) {
        // With a duration of 2, a time of 2.01 wraps to 0.01, and the bursts at the start of the
        // next round fire in the same step.
        time = std::fmod(time, duration);
        burstBetween(0, time);
    } else {
        playing = false;
    }
}

// --- Simulation

void ParticleSystem::onEnable() {
    if (playsAtOnce) play();
}

void ParticleSystem::onLateFrame() {
    const float passed = Clock::frameTime() * simulationSpeed;
    if (passed <= 0 || paused) return;
    // Substeps, so that particles don't pass through walls in slow frames.
    constexpr float longest = 1.0f / 30;
    // 0.05 seconds become two steps of 0.025.
    const int steps = int(std::ceil(passed / longest));
    for (int i = 0; i < steps; ++i) advance(passed / float(steps));
    report();
}

// Emission comes last, so new particles are first seen where they start. One that dies in a
// collision is removed in the same step.
void ParticleSystem::advance(float seconds) {
    for (Particle& particle : particles) {
        particle.age += seconds;
        if (particle.age < particle.lifetime) move(particle, seconds);
    }
    std::erase_if(particles, [](const Particle& one) { return one.age >= one.lifetime; });
    if (playing) emitFor(seconds);
}

void ParticleSystem::move(Particle& particle, float seconds) {
    Vec3 push = physics::gravity() * gravity;
    for (const ParticleForceField* field : scenery().forceFields) {
        const Vec3 place = inWorld ? particle.place : object().pointToWorld(particle.place);
        const Vec3 way = field->object().position() - place;
        if (glm::length(way) < field->range) push += unit(way) * field->gravity;
    }
    // Divided by the root because random pushes add up by their squares: at a turbulence of 2, one
    // step of 0.04 changes the velocity by 0.4, and four of 0.01 by 0.2 each, typically 0.4
    // together. The spread thus doesn't depend on the frame rate.
    if (turbulence > 0) push += chances().onSphere() * turbulence / std::sqrt(seconds);
    particle.velocity += (inWorld ? push : object().directionToLocal(push)) * seconds;
    // Strong drag stops a particle within a step but can't reverse it.
    particle.velocity *= std::max(1 - drag * seconds, 0.0f);
    particle.angles.z += particle.spin * seconds;

    const Vec3 from = particle.place;
    // Wind shifts the place and leaves the velocity alone, so drag doesn't wear it down.
    particle.place +=
        (particle.velocity + (inWorld ? wind : object().directionToLocal(wind))) * seconds;
    if (attractor && attraction != 0) {
        const Vec3 target = attractor->position();
        particle.place = moveTowards(
            particle.place, inWorld ? target : object().pointToLocal(target), attraction * seconds);
    }
    if (collidesWith == LayerMask() && collisionPlanes.empty()) return;
    if (collide(particle, from) && diesOnCollision) particle.age = particle.lifetime;
}

// Works in world space and converts the result back at the end. Planes come first; physics is
// asked only if none was hit.
bool ParticleSystem::collide(Particle& particle, Vec3 before) {
    const SceneObject& own = object();
    const Vec3 from = inWorld ? before : own.pointToWorld(before);
    const Vec3 to = inWorld ? particle.place : own.pointToWorld(particle.place);
    const float radius = particle.size * collisionRadius;
    Contact contact;
    for (const Ref<SceneObject>& plane : collisionPlanes) {
        if (!plane) continue;
        const Vec3 up = plane->up();
        // Negative once the particle's edge is below the plane. With a radius of 0.1 and the
        // centre 0.05 above, it is -0.05; the contact lies on the plane, and the centre is later
        // put back 0.1 above it. Particles moving away are left alone.
        const float height = glm::dot(to - plane->position(), up) - radius;
        if (height < 0 && glm::dot(to - from, up) < 0)
            contact = {plane, to - up * (height + radius), up, {}};
    }
    if (!contact.with && collidesWith != LayerMask()) {
        const Vec3 way = to - from;
        // Longer by the radius, so that the edge hits and not only the centre.
        const float length = glm::length(way) + radius;
        if (const auto hit =
                physics::ray(from, way, length, collidesWith, physics::Triggers::ignore))
            contact = {&hit->collider->object(), hit->point, hit->normal, {}};
    }
    if (!contact.with) return false;

    const Vec3 velocity = inWorld ? particle.velocity : own.directionToWorld(particle.velocity);
    contact.velocity = velocity;
    const float into = glm::dot(velocity, contact.normal);
    // Reverses only the part that points into the surface: (1, -4, 0) on level ground with a
    // bounce of 0.5 becomes (1, 2, 0), with 0 it slides on as (1, 0, 0).
    const Vec3 back = into < 0 ? velocity - contact.normal * into * (1 + bounce) : velocity;
    const Vec3 place = contact.place + contact.normal * radius;
    particle.velocity = inWorld ? back : own.directionToLocal(back);
    particle.place = inWorld ? place : own.pointToLocal(place);
    // Particles at rest touch the ground in every step: not reported.
    if (into < -0.05f) allContacts.push_back(contact);
    return true;
}

/// One call on both objects for each object that was hit. Either may destroy this system.
void ParticleSystem::report() {
    const Ref<ParticleSystem> still = this;
    while (still && !allContacts.empty()) {
        const Ref<SceneObject> with = allContacts.front().with;
        newContacts.clear();
        // Taken out before the calls, which find all contacts with this object in `newContacts`.
        std::erase_if(allContacts, [&](const Contact& contact) {
            if (contact.with == with) newContacts.push_back(contact);
            return contact.with == with;
        });
        // The object was destroyed in the meantime; its contacts are gone from the list by now.
        if (!with) continue;
        const Ref<SceneObject> own(&object());
        own->forEachWith(Hook::particleCollision,
                         [&](Component& c) { c.onParticleCollision(*with); });
        // Checked again, as the first round of calls may have destroyed either object.
        if (with && own)
            with->forEachWith(Hook::particleCollision,
                              [&](Component& c) { c.onParticleCollision(*own); });
    }
    if (still) newContacts.clear();
}

// --- Drawing

float ParticleSystem::ownScale() const {
    const Vec3 scale = object().worldScale();
    return std::max({scale.x, scale.y, scale.z});
}

float ParticleSystem::widthNow(const Particle& particle) const {
    return particle.size * sizeOverLife(clamp01(particle.age / particle.lifetime));
}

Bounds ParticleSystem::bounds() const {
    const Vec3 here = object().position();
    const float scale = ownScale();
    // Starts at the object, so that a system without particles has bounds too.
    Bounds box{here, here};
    for (const Particle& particle : particles) {
        const Vec3 place = inWorld ? particle.place : object().pointToWorld(particle.place);
        // The full width, not half: a turned square reaches 0.71 of its width at the corners.
        const Vec3 reach(widthNow(particle) * scale + glm::length(particle.velocity) * stretch);
        box.include(Bounds{place - reach, place + reach});
    }
    return box;
}

namespace {

struct Axes {
    Vec3 right, up;
};

/// A billboard's axes, rotated about the line of sight.
Axes turnedToEye(Vec3 towardsEye, float angle) {
    const Vec3 right = unit(glm::cross(axis::up, -towardsEye));
    // Seen from straight above or below, the line of sight is parallel to up and gives no side.
    const Vec3 side = glm::length(right) > 0 ? right : axis::right;
    const Vec3 up = glm::cross(-towardsEye, side);
    const float s = std::sin(glm::radians(angle)), c = std::cos(glm::radians(angle));
    return {side * c + up * s, up * c - side * s};
}

}  // namespace

void ParticleSystem::draw(DrawList& to) const {
    if (particles.empty()) return;
    const float scale = ownScale();
    // Space for all squares is requested at once and filled in order through `next`. With a mesh
    // none is needed, and the loop skips the part that writes to it.
    const std::span<PackedPoint> corners =
        mesh ? std::span<PackedPoint>() : to.addSquares(*this, count(), bounds().centre());
    std::size_t next = 0;
    for (const Particle& particle : particles) {
        const float life = clamp01(particle.age / particle.lifetime);
        const Vec3 place = inWorld ? particle.place : object().pointToWorld(particle.place);
        const Vec3 velocity =
            inWorld ? particle.velocity : object().directionToWorld(particle.velocity);
        const float width = widthNow(particle) * scale;
        if (mesh) {
            const Quat turned =
                facing == Facing::velocity ? lookAlong(velocity) : fromEuler(particle.angles);
            to.addMesh(*this, mesh,
                       glm::translate(Mat4(1), place) * glm::mat4_cast(turned) *
                           glm::scale(Mat4(1), Vec3(width)));
            continue;
        }
        const Vec3 towardsEye = to.towardsEye(place);
        Axes axes = turnedToEye(towardsEye, particle.angles.z);
        if (facing == Facing::level) {
            const Quat turned = turnAbout(axis::up, particle.angles.z);
            axes = {turned * axis::right, turned * axis::forward};
        } else if (facing == Facing::own) {
            const Quat turned = fromEuler(particle.angles);
            axes = {turned * axis::right, turned * axis::up};
        } else if (facing == Facing::velocity && glm::length(velocity) > 1e-4f) {
            // Stretched by speed: at a width of 0.1, a speed of 4 and a stretch of 0.05 the square
            // is 1 + 0.2 / 0.1 = 3 times as long as wide. Nearly still particles have no direction
            // and stay billboards.
            const Vec3 along = unit(velocity);
            axes = {unit(glm::cross(along, -towardsEye)),
                    along * (1 + glm::length(velocity) * stretch / std::max(width, 1e-4f))};
        }
        // Tints from the particle's own colour at birth to its product with `endColour` at death.
        Colour colour = particle.colour * blend(Colour::white, endColour, life);
        colour.a *= alphaOverLife(life);
        const Vec3 right = axes.right * width * 0.5f, up = axes.up * width * 0.5f;
        const Vec3 normal = unit(glm::cross(up, right));
        PackedPoint point{place, normal, {}, {}};
        packColour(colour, point.colour);
        // Goes round the square; uv from 0 to 1 becomes -1 to 1 half widths, so (1, 0) lies at
        // right minus up.
        for (Vec2 uv : {Vec2(1, 0), Vec2(0, 0), Vec2(0, 1), Vec2(1, 1)}) {
            point.uv = uv;
            point.place = place + right * (uv.x * 2 - 1) + up * (uv.y * 2 - 1);
            corners[next++] = point;
        }
    }
}
