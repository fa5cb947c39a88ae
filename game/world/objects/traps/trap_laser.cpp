/*
 * Takes a laser from rest through a charge to a full beam and back. isActive says whether the trap
 * runs, laserOnline whether it charges or fires, and prepTimer how far the charge is; onStep()
 * chooses between charge(), fire() and decay() from these. StartTrap() brings only a laser that
 * fires by itself online, the others wait for Burst(), which TrapLaserBurst calls on the laser
 * below it. castBeam() draws both the thin beam of the charge and the full one.
 */
#include "game/world/objects/traps/trap_laser.h"

#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"

COMPONENT(TrapLaser, Trap,
          FIELDS(maxThickness, prepCurve, maxPrepTime, nonBurster, laserHitLight, laserOnline,
                 prepTimer))
COMPONENT(TrapLaser_Basic, TrapLaser)
COMPONENT(TrapLaserBurst, SalvoTrap, FIELDS(laserChargeTime, laserActiveTime, laserRechargeTime))

void TrapLaser::onStart() {
    beam = object().child(0);
    prepSphere = object().child(1);
    sparks = object().getInChildren<ParticleSystem>();
    if (beam) beam->setLocalScale(beamScale);
    if (prepSphere) prepSphere->setLocalScale(Vec3(0));
}

void TrapLaser::sound(std::string_view event) {
    if (!isSilent) SoundEngine::Event(event, &object());
}

// --- On and off

void TrapLaser::StartTrap() {
    if (isActive) return;
    Trap::StartTrap();
    // Asked again because Trap::StartTrap() refuses once the end key is unlocked.
    if (isActive && nonBurster) SetOnline(true);
}

void TrapLaser::StopTrap() {
    if (!isActive) return;
    Trap::StopTrap();
    // Must come before SetOnline(false) clears the flag, so that only a laser that was online is
    // heard going out.
    if (laserOnline) sound("FortressLaserStop");
    SetOnline(false);
}

void TrapLaser::SetOnline(bool on) {
    if (!isSilent) logInfo("LASER - Set Online: ", on ? "True" : "False");
    // Only the change from off to on starts a charge. A second call with true leaves the charge
    // where it is.
    if (std::exchange(laserOnline, on) || !on) return;
    sound("FortressLaserCharge");
    prepTimer = 0;
}

void TrapLaser::Burst(float t, float prep) {
    burstTimer = t;
    // A time of 0 starts nothing, but it also ends a burst that is firing: the next step finds no
    // time left and goes to decay().
    if (t <= 0) return;
    prepTimer = 0;
    maxPrepTime = prep;
    StartTrap();
    SetOnline(true);
}

void TrapLaserBurst::doShot() {
    // The timer covers the whole cycle. With 1 second of charge, 2 of fire and 3 of recharge, a
    // burst begins every 6 seconds, and the first one also comes 6 seconds after the delay.
    timer = timeToFirstShot();
    ++shotCount;
    if (laser) laser->Burst(laserActiveTime, laserChargeTime);
}

// --- The beam

void TrapLaser::onStep() {
    Trap::onStep();
    if (!isActive || !laserOnline) {
        decay();
        moveSphere(0);
    } else if (prepTimer < 1) {
        charge();
    } else if (burstTimer > 0 || nonBurster) {
        fire();
    } else {
        decay();
    }
    if (prepSphere) prepSphere->setLocalScale(Vec3(sphereSize));
    updateSparks();
}

void TrapLaser::charge() {
    constexpr float thin = 0.05f, flicker = 0.5f;
    // At a maxThickness of 0.4 the warning beam is 0.02 thick. It is cast before prepTimer goes
    // up, so even the last step of the charge hurts nobody.
    castBeam(maxThickness * thin);
    prepTimer += Clock::stepTime / maxPrepTime;
    if (prepTimer >= 1) {
        sound("FortressLaserBurst");
        sound(nonBurster ? "FortressLaserLoop" : "FortressLaserStart");
    }
    // The flicker grows with the charge: up to 0.25 is added halfway and up to about 0.5 at its
    // end.
    sphereSize = prepCurve(prepTimer) + chance().range(0.0f, prepTimer * flicker);
}

void TrapLaser::fire() {
    constexpr float sphereWhileFiring = 0.4f;
    // When the burst runs out in this step, isActive is already false below and no further beam is
    // cast.
    if (countDown(burstTimer, Clock::stepTime)) StopTrap();
    moveSphere(sphereWhileFiring);
    if (isActive) castBeam(maxThickness);
    // Trap::onStep() doesn't stop a running trap when its start key is locked again, so a firing
    // laser looks for that itself.
    if (!hasStartSignal()) StopTrap();
}

void TrapLaser::castBeam(float thickness) {
    constexpr float range = 500;
    const auto hit = physics::ray(object().position(), object().forward(), range, layers::seen(),
                                  physics::Triggers::ignore);
    // With nothing in range the beam keeps its last length, and neither kind of hit is looked for.
    if (!hit) return;
    hitPoint = hit->point;
    beamScale = {thickness, thickness, hit->distance};
    if (beam) beam->setLocalScale(beamScale);
    if (laserHitLight) {
        laserHitLight->object().setPosition(hitPoint + axis::up * 0.5f);
        laserHitLight->setEnabled(true);
    }
    if (prepTimer < 1) return;
    if (Damageable* struck = Damageable::of(hit->collider.get())) hurt(*struck);
    hurtBeside(thickness / 2, hit->distance);
}

/// The beam is as thick for the player as it looks. Walls that it grazes don't hold it.
void TrapLaser::hurtBeside(float radius, float length) {
    static const LayerMask player = LayerMask::of({"Player"});
    std::array<physics::Hit, 4> hits;
    // The sweep sees only the player's layer, which is why walls don't stop it. Its length is the
    // distance at which the middle ray ended, so it doesn't reach past what that ray struck.
    if (physics::sphereSweep(object().position(), radius, object().forward(), length, hits, player,
                             physics::Triggers::ignore) > 0)
        if (Damageable* struck = Damageable::of(hits.front().collider.get())) hurt(*struck);
}

/// A roll doesn't save the player; that he was just hurt does.
void TrapLaser::hurt(Damageable& struck) {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && player->IsDashing() && !player->DidJustTakeDamage() &&
        player->IsDamageablePlayer(&struck))
        if (auto* rolling = struck.object().get<DamageableCharacter>()) rolling->RemoveInvul();
    struck.ReceiveDamage({.from = object().position(),
                          .at = struck.object().position(),
                          .type = Damageable::DamageType::Laser});
}

void TrapLaser::decay() {
    constexpr float perSecond = 20;
    // A charge can end with no burst time and without StopTrap(). The flag has to fall here as
    // well, or the next SetOnline(true) would see no change and start no charge.
    laserOnline = false;
    // At 20 a second a beam of 0.4 is gone in 0.02 seconds. Its length stays as it was.
    beamScale.x = beamScale.y = moveTowards(beamScale.x, 0, perSecond * Clock::stepTime);
    if (beam) beam->setLocalScale(beamScale);
    if (laserHitLight) laserHitLight->setEnabled(beamScale.x > 0);
}

void TrapLaser::moveSphere(float size) {
    constexpr float speed = 30;  // share of the way a second
    sphereSize = blend(sphereSize, size, speed * Clock::stepTime);
}

void TrapLaser::updateSparks() {
    if (!sparks) return;
    if (!laserOnline || prepTimer < 1) return sparks->stop();
    if (!sparks->isPlaying()) sparks->play();
    // They fly between straight up and back along the beam.
    sparks->object().setPose(hitPoint, lookAlong(axis::up - object().forward()));
}
