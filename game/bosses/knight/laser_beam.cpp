/*
 * Steers an aim over the ground after the player and fires a beam at it, while the room goes dark.
 * AccelerationAim moves the point; LaserBeam turns towards it, stretches to the first solid and
 * hurts the player by his distance from the aim, not from the beam. StartLaser and StopLaser
 * switch between burn and fade. The scale is the beam's thickness and tween the darkness; both
 * outlast StopLaser until fade has brought them to 0.
 */
#include "game/bosses/knight/laser_beam.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/core/solids.h"
#include "game/core/sound_engine.h"
#include "game/effects/lights/dimmed_room.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(AccelerationAim, Component, FIELDS(target, acceleration, friction, deathRange, hardTrack))
COMPONENT(LaserBeam, Component,
          FIELDS(startTransform, aimTarget, mainLight, color) CALLS(StartLaser, StopLaser))

// --- AccelerationAim

void AccelerationAim::onStart() {
    for (auto* one : object().getAllInChildren<ParticleSystem>()) particles.push_back(one);
}

void AccelerationAim::onStep() {
    constexpr float step = Clock::stepTime, largest = 3, gluing = 5, growth = 4, aboveFloor = 0.2f;
    if (!target && PlayerGlobal::instance) target = &PlayerGlobal::instance->object();
    if (!target) return;
    const Vec3 there = target->position(), here = object().position();
    if (hardTrack) {
        scale = 0;
        // Closes in by a share of the distance; with scale 0 the ring is not seen.
        object().setPosition(blend(here, there, step * gluing));
    } else {
        scale = blend(scale, 1, step * growth);
        // The pull is equally strong at any distance, so the aim gains speed and can overshoot and
        // swing back; friction tames it.
        velocity += unit(there - here) * acceleration * step;
        // Velocity is distance per step here, so it is added without the step time.
        const Vec3 next = here + velocity;
        object().setPosition({next.x, there.y + aboveFloor, next.z});
    }
    object().setLocalScale(Vec3(scale * largest));
    velocity = blend(velocity, Vec3(0), step * friction);
}

void AccelerationAim::EmitSparks(int count, float yaw) {
    for (ParticleSystem& one : living(particles)) {
        one.object().setRotation(fromEuler({-60, yaw, 0}));
        one.emit(count);
    }
}

bool AccelerationAim::InDeathRange(Vec3 point) const {
    return length(flat(point - object().position())) < deathRange;
}

// --- LaserBeam

void LaserBeam::onStart() {
    need(*this, mesh, laserHitLight, aimTarget, startTransform);
    mesh->setEnabled(false);
    laserHitLight->setEnabled(false);
}

void LaserBeam::StartLaser() {
    constexpr float firstShake = 0.075f;
    logInfo("!!!!!!!!!!!!!! START LASER");
    doneDamage = false;
    if (tween <= 0) {  // else the room is still dark from the last time
        oldAmbientColor = surroundings().ambient;
        lights.clear();
        // mainLight and laserHitLight are left out, so they don't dim with the rest of the room.
        for (Light* one : lightsOnRoom())
            if (one != mainLight && one != laserHitLight)
                lights.push_back({one, one->intensity, one->isEnabled()});
    }
    shoot = true;
    scale = 0;
    mesh->setEnabled(true);
    position = startTransform->position();
    // Sets the pose now, as the recoil below needs the new direction; shoot must be true by then,
    // or it returns early while scale is 0.
    onLateFrame();
    ScreenShake::Recoil(object().forward(), 25, 8);
    shakeTimer = firstShake;
    SoundEngine::Event("KnightLaserFire", &object());
}

void LaserBeam::StopLaser() {
    doneDamage = false;
    if (!std::exchange(shoot, false)) return;
    logInfo("!!!!!!!! STOP LASER");
    // The mesh stays on, so that fade can thin the beam out first.
    laserHitLight->setEnabled(false);
    SoundEngine::Event("KnightLaserStop", &object());
}

void LaserBeam::onFrame() {
    const float time = Clock::frameTime();
    if (time <= 0) return;  // or a pause would be full of its sparks
    shoot ? burn(time) : fade(time);
}

void LaserBeam::burn(float time) {
    constexpr float growth = 8;
    scale = std::min(scale + time * growth, 1.0f);
    tween = blend(tween, 1, time);
    dimRoom(true);
    laserHitLight->setEnabled(true);
    hitStep(true, time);
}

void LaserBeam::fade(float time) {
    constexpr float shrinking = 4;
    if (scale > 0) {
        scale = std::max(scale - time * shrinking, 0.0f);
        hitStep(false, time);
        if (scale <= 0) mesh->setEnabled(false);
    }
    if (tween <= 0) return;
    // Clamped so that the last dimRoom call gets exactly 0 and gives the room its old ambient and
    // intensities back.
    tween = std::max(tween - time, 0.0f);
    dimRoom(false);
}

void LaserBeam::dimRoom(bool burns) {
    constexpr float darkest = 0.01f, flicker = 0.8f;
    const Colour dark = burns ? color * chance().range(flicker, 1.0f) : color;
    surroundings().ambient = blend(oldAmbientColor, dark, tween);
    for (const RoomLight& one : lights) {
        if (!one.light) continue;
        // At a tween of 0.75 a light of 4 is down to 1.
        one.light->intensity = (1 - tween) * one.intensity;
        // While burning, almost dark lights go off; in the fade they come back on, except those
        // that were off before.
        one.light->setEnabled(one.isOn && (!burns || one.light->intensity > darkest));
    }
}

void LaserBeam::hitStep(bool doesDamage, float time) {
    constexpr float range = 100, lightHeight = 0.5f;
    const Vec3 way = object().forward();
    const auto hit = findSolid(object().position(), way, range);
    // With no solid within 100 the beam keeps its last size.
    if (hit) {
        object().setLocalScale({scale, scale, hit->distance});
        laserHitLight->object().setPosition(hit->point + axis::up * lightHeight);
    }
    if (!doesDamage) return;
    // The small recoils wait 0.075 seconds, so that the big one of the start is felt first.
    if (shakeTimer <= 0)
        ScreenShake::Recoil(way, 2, 6);
    else
        shakeTimer -= time;
    aimTarget->EmitSparks(5, heading(way));
    hurtPlayer();
}

void LaserBeam::hurtPlayer() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || doneDamage || !aimTarget->InDeathRange(player->object().position())) return;
    // One hit per shot; StartLaser allows the next.
    doneDamage = true;
    const Vec3 from = aimTarget->object().position();
    if (auto* health = player->object().get<Damageable>())
        health->ReceiveDamage(
            {.poise = 5, .from = from, .at = from + object().forward(), .force = 2});
}

void LaserBeam::onLateFrame() {
    constexpr float following = 6;
    position = blend(position, startTransform->position(), Clock::frameTime() * following);
    if (!shoot && scale <= 0) return;
    const Vec3 way = aimTarget->object().position() - position;
    object().setPose(position, lookAlong(way));
}

void LaserBeam::onDestroy() {
    // The ambient colour outlives the beam, and no fade will run to restore it.
    if (tween > 0) surroundings().ambient = oldAmbientColor;
}
