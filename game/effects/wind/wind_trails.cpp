/*
 * Draws the wind with short-lived things. A spawner picks random places on the screen, finds the
 * surface seen there and puts a streak above it, facing along the wind. The streak takes that
 * facing as its first direction, then runs through timed phases and removes its object; rolling
 * dust does the same with particles. The streaks and the dust ask for the current wind every frame
 * and hand in their last known one, so they keep their way when there is no wind control.
 */
#include "game/effects/wind/wind_trails.h"

#include "engine/core/looks.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "engine/render/screen.h"
#include "game/actors/player_global.h"
#include "game/effects/wind/wind_control.h"

COMPONENT(WindEffect, Component,
          FIELDS(speed, extraLoopSpeed, fadeInTime, idleTime, loopTime, endTime, color))
COMPONENT(WindEffectSpawner, Component,
          FIELDS(windPrefab, frequency, randomFrequency, spawnHeight, spawnOffset, floorOnly)
              CALLS(resetTimer))
COMPONENT(DustRolling, Component, FIELDS(speed, maxTime, maxEmissionRate))

namespace {

/// Without wind where its object looks.
Vec3 windOr(Vec3 own) {
    return WindControl::instance ? WindControl::instance->object().forward() : own;
}

}  // namespace

// --- WindEffect

void WindEffect::onStart() {
    trail = object().get<TrailRenderer>();
    windVector = object().forward();
}

void WindEffect::onFrame() {
    windVector = windOr(windVector);
    timer += Clock::frameTime();
    // With the default times the loop runs from 1.5 to 2.5 seconds, and the object goes at 3.5. A
    // phase of zero length is skipped, so nothing is divided by zero.
    const float loopStart = fadeInTime + idleTime, loopEnd = loopStart + loopTime;
    if (timer < fadeInTime) {
        show(timer / fadeInTime);
        move(speed);
    } else if (timer < loopStart) {
        show(1);
        move(speed);
    } else if (timer < loopEnd) {
        constexpr float wholeTurn = 360;
        // Halfway through the loop the angle is 180, so it flies against the wind for a moment.
        // The alpha stays as the last show() left it.
        move(speed + useExtraSpeed, (timer - loopStart) / loopTime * wholeTurn);
    } else if (timer < loopEnd + endTime) {
        show(1 - (timer - loopEnd) / endTime);
        move(speed + useExtraSpeed);
    } else {
        object().destroy();
    }
    // Grows by one unit a second, so a loop of one second gains at most about one.
    if (timer > loopStart)
        useExtraSpeed = std::min(useExtraSpeed + Clock::frameTime(), extraLoopSpeed);
}

void WindEffect::move(float pace, float loopAngle) {
    // The axis lies across the wind, so turning about it bends the path up or down rather than
    // sideways. At angle 0 the way is the wind itself.
    const Vec3 aside = turnAbout(axis::up, -90) * windVector;
    const Vec3 way = turnAbout(aside, loopAngle) * windVector;
    object().setPosition(object().position() + way * pace * Clock::frameTime());
}

void WindEffect::show(float alpha) {
    if (!trail) return;
    trail->band.startColour = color.withAlpha(color.a * alpha);
    // The far end is transparent at any alpha, so the streak tapers off.
    trail->band.endColour = color.withAlpha(0);
}

// --- WindEffectSpawner

void WindEffectSpawner::onStart() { setEnabled(false); }

void WindEffectSpawner::resetTimer() { timer = frequency + looks().range(0.0f, randomFrequency); }

void WindEffectSpawner::onFrame() {
    constexpr float steepest = 0.8f;  // height of the normal
    timer -= Clock::frameTime();
    const Camera* camera = PlayerGlobal::GetCamera();
    // The timer is set anew only after a spawn, so a failed try is repeated in the next frame.
    if (timer > 0 || !camera) return;
    const Vec2 place = screen::size() * Vec2(looks().value(), looks().value());
    const Camera::Ray view = camera->rayThrough(place);
    const auto hit = physics::ray(view.start, view.direction);
    if (!hit || (floorOnly && hit->normal.y < steepest)) return;  // another place in the next frame
    const Vec3 wind = windOr(object().forward());
    // Starts upwind of the point by spawnOffset, so that the streak flies over it.
    spawn(windPrefab, hit->point + axis::up * spawnHeight - wind * spawnOffset, lookAlong(wind));
    resetTimer();
}

// --- DustRolling

void DustRolling::onStart() {
    need(*this, particles);
    windVector = object().forward();
    particles->wind = flat(windVector);
}

void DustRolling::onFrame() {
    constexpr float settling = 2;  // seconds
    windVector = windOr(windVector);
    // Read before the timer moves on, so the frame that crosses maxTime still gets in below and
    // stops the particles, once.
    const bool emits = timer < maxTime;
    timer += Clock::frameTime();
    if (emits) {
        particles->wind = flat(windVector) * speed;
        // Halfway through maxTime the rate is 1.5 times maxEmissionRate.
        particles->rate = maxEmissionRate * (1 + timer / maxTime);
        if (timer >= maxTime) particles->stop();
    }
    if (timer > maxTime + settling) object().destroy();
}
