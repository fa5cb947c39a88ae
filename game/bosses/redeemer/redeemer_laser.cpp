/*
 * Burns a beam from its object through a point that chases the player. StartShoot sets the charge
 * to 0, frames raise it until laserFire, and from then on each physics step strikes at the beam's
 * end; EndShoot lets beam and charge fade, while StopAll cuts the beam off. Frames handle the look
 * and the charge, steps handle the movement, length and damage. The charge also blends the room's
 * light from its saved values to the laser's, and the saved values go back when the charge is gone
 * or the component is disabled.
 */
#include "game/bosses/redeemer/redeemer_laser.h"

#include <array>

#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/bosses/redeemer/redeemer.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(RedeemerLaser, Component,
          FIELDS(chargeTime, startLaserPos, acceleration, friction, laserScale, roomAmbience,
                 roomLight, roomLightStrength, maxChromatic, chargeSphere, beam, laserParticles,
                 laserTarget, master, altMaster) CALLS(StartShoot, EndShoot, StopAll))

void RedeemerLaser::onStart() { need(*this, beam, laserParticles, chargeSphere); }

void RedeemerLaser::sound(std::string_view name) { SoundEngine::Event(name, &object()); }

// --- From the charge to the end

void RedeemerLaser::StartShoot() {
    sound("RedeemerChargeLaser");
    if (!std::exchange(started, true)) {  // else it is still dark from the last shot
        startAmbience = surroundings().ambient;
        if (roomLight) startLightStrength = roomLight->intensity;
    }
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetChromatic(true);
    charge = 0;
    active = true;
    laserPos = startLaserPos ? startLaserPos->position() : object().position();
    laserThickness = 0;
    showBeam(true);
    aim();
    sizeSphere();
    // No thickness yet, so the beam can't be seen. The length is the last one measured, until the
    // next step measures again.
    beam->setLocalScale({0, 0, length});
}

void RedeemerLaser::laserFire() {
    constexpr float firstShake = 0.075f;
    sound("RedeemerLaser");
    // The last frame of charging can overshoot: 0.99 + 0.03 / 2 gives 1.005. Exactly 1 keeps the
    // light blends at their goal, and burn() no longer takes its charging branch, so this runs
    // once a shot.
    charge = 1;
    laserParticles->play();
    ScreenShake::Recoil(beam->forward(), 25, 8);
    shakeTimer = firstShake;
    rumble(1, 0.1f);
}

void RedeemerLaser::EndShoot() {
    // Only the first call after a start stops the particles and plays the sound. The charge stays
    // as it is, for fade() to bring down.
    if (!std::exchange(active, false)) return;
    laserParticles->stop();
    sound("RedeemerLaserStop");
}

void RedeemerLaser::StopAll() {
    logInfo("LASER STOP");
    EndShoot();
    showBeam(false);
    // The charge may still be above 0 here. Restoring clears `started`, so lightRoom() leaves the
    // room alone while fade() runs the charge down.
    restoreRoom();
    if (PostprocessingControl::instance) PostprocessingControl::instance->SetChromatic(false);
}

// The ambience belongs to the whole scene, so it is given back here without waiting for the fade.
void RedeemerLaser::onDisable() { restoreRoom(); }

// --- How it looks

void RedeemerLaser::onFrame() {
    active ? burn(Clock::frameTime()) : fade(Clock::frameTime());
    lightRoom();
}

void RedeemerLaser::burn(float time) {
    constexpr float whileCharging = 0.2f, growth = 3;
    if (charge < 1) {
        easeChromatic(charge * whileCharging);
        charge += time / chargeTime;
        // The shake grows with the charge, up to a strength of 5 just before the shot.
        charge >= 1 ? laserFire() : ScreenShake::Shake(charge * 5, 12, 0);
    } else {
        easeChromatic(maxChromatic);
        // Leaves the strong recoil of the shot alone for its first 0.075 seconds; after that a
        // weaker one follows each frame.
        if (shakeTimer > 0)
            shakeTimer -= time;
        else
            ScreenShake::Recoil(beam->forward(), 2, 6);
    }
    sizeSphere();
    if (laserThickness < 1) laserThickness += growth * time;
    aim();
}

void RedeemerLaser::fade(float time) {
    // From full, the beam is gone in 0.25 seconds and the charge in 0.5, so the room brightens a
    // little longer than the beam is seen. That is why the charge is lowered before the return for
    // a beam that is off.
    constexpr float discharge = 2, thinning = 4;
    charge = std::max(charge - discharge * time, 0.0f);
    easeChromatic(charge * maxChromatic);
    if (!beam->isOn()) return;
    chargeSphere->object().setLocalScale(Vec3(laserThickness));
    laserThickness = std::max(laserThickness - thinning * time, 0.0f);
    beam->setLocalScale({laserThickness, laserThickness, length});
    if (laserThickness <= 0) showBeam(false);
}

void RedeemerLaser::aim() const {
    beam->setRotation(lookAlong(laserPos - beam->position()));
    laserParticles->object().setPose(laserPos, lookAlong(beam->up()));
}

void RedeemerLaser::sizeSphere() const {
    constexpr float largest = 3;
    // Flickers by a tenth either way. With fireScale at 0.5 and a full charge the scale lies
    // between 1.35 and 1.65.
    chargeSphere->object().setLocalScale(
        Vec3(fireScale * chance().range(0.9f, 1.1f) * charge * largest));
}

void RedeemerLaser::showBeam(bool on) const {
    beam->setOn(on);
    chargeSphere->object().setOn(on);
}

void RedeemerLaser::easeChromatic(float goal) {
    constexpr float easing = 10;
    // Covers a share of the remaining gap each frame, about a sixth at 60 frames a second, so the
    // picture never jumps when the goal does.
    chromaValue = blend(chromaValue, goal, easing * Clock::frameTime());
    if (PostprocessingControl::instance)
        PostprocessingControl::instance->SetChromaticValue(chromaValue);
}

void RedeemerLaser::lightRoom() {
    if (!started) return;
    // Restoring also clears `started`, so the next shot saves the room's light afresh.
    if (!active && charge <= 0) return restoreRoom();
    surroundings().ambient = blend(startAmbience, roomAmbience, charge);
    if (roomLight) roomLight->intensity = blend(startLightStrength, roomLightStrength, charge);
}

void RedeemerLaser::restoreRoom() {
    // The saved values are good for one restore. A second one could overwrite a light that
    // something else has changed since.
    if (!std::exchange(started, false)) return;
    surroundings().ambient = startAmbience;
    if (roomLight) roomLight->intensity = startLightStrength;
}

// --- What it does

void RedeemerLaser::onStep() {
    constexpr float step = Clock::stepTime, markGrowth = 1, markShrinking = 5, smallest = 0.5f;
    // A full mark shrinks away in 0.2 seconds, though it takes a whole second to grow.
    if (!active) return showMark(-markShrinking * step);
    fireScale = std::max(fireScale - step, smallest);
    // The end must move before the ray is cast through it, and the damage belongs to the place
    // where it is now.
    chase();
    measure();
    if (charge >= 1) hurtPlayer();
    showMark(markGrowth * step);
}

void RedeemerLaser::chase() {
    constexpr float kept = 0.98f;  // of what its friction leaves
    if (!PlayerGlobal::instance) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    // The pull has the same strength at any distance, and the old velocity carries the end past a
    // player who turns. With the default values its speed levels off near 0.49 units a step, where
    // the loss of about 4% equals the gain.
    velocity = (velocity + unit(player - laserPos) * acceleration) * friction * kept;
    laserPos += velocity;
    laserPos.y = player.y;
}

/// Through its aim and on to the next wall.
void RedeemerLaser::measure() {
    constexpr float range = 200, whileCharging = 0.01f;
    const Vec3 here = object().position();
    const LayerMask solid = Globals::instance ? Globals::instance->solidLayers : LayerMask();
    const auto hit = physics::ray(here, laserPos - here, range, solid);
    // A wall 50 units away gives a length of 40 at the default scale of 0.8; with no wall it is
    // 160.
    length = (hit ? hit->distance : range) * laserScale;
    // While charging, the beam is a hundredth as thick, a thin line that shows where it will burn.
    // The random factor makes it flicker.
    const float thickness =
        laserThickness * (charge < 1 ? whileCharging : 1) * chance().range(0.7f, 1.0f);
    beam->setLocalScale({thickness, thickness, length});
}

void RedeemerLaser::hurtPlayer() {
    constexpr float radius = 0.5f;
    rumbleFrom(laserPos, 0.2f, 0.1f, 40, RumbleShake::RumbleCurve::Constant);
    std::array<physics::Hit, 50> hits;
    // Only the beam's end hurts, within half a unit; the stretch between the boss and that point
    // does not.
    const std::size_t found = physics::sphereOverlap(laserPos, radius, hits);
    for (std::size_t i = 0; i < found; ++i) {
        const SceneObject& one = hits[i].collider->object();
        Damageable* player = one.tag == "Player" ? one.get<Damageable>() : nullptr;
        if (!player) continue;
        player->ReceiveDamage(
            {.poise = 5, .from = laserPos, .type = Damageable::DamageType::Laser});
        if (master)
            master->StopLaser();
        else if (altMaster)
            altMaster->send("StopLaser");
        sound("RedeemerLaserStop");
    }
}

void RedeemerLaser::showMark(float growth) {
    constexpr float largest = 0.4f, spin = 90, aboveGround = 0.2f;
    targetScale = clamp01(targetScale + growth);
    if (!laserTarget) return;
    laserTarget->setRotation(turnAbout(axis::up, spin * Clock::stepTime) * laserTarget->rotation());
    laserTarget->setLocalScale(Vec3(largest * targetScale));
    // Once the laser stops, the mark stays where it was and shrinks there.
    if (active) laserTarget->setPosition(laserPos + axis::up * aboveGround);
}
