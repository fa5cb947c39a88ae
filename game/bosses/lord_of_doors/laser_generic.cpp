/*
 * Stretches a beam to the first thing in its way on each step, and hurts the player if it is he.
 * StartLaser() and StopLaser() only switch isActive; onStep() does the rest, so the thickness
 * swells and thins gradually.
 */
#include "game/bosses/lord_of_doors/laser_generic.h"

#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "game/actors/player/damageable_player.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LaserGeneric, Component,
          FIELDS(minThickness, maxThickness, laserHitLight, isActive) CALLS(StartLaser, StopLaser))

void LaserGeneric::StartLaser() {
    ScreenShake::Recoil(object().right(), 20, 12);
    isActive = true;
}

void LaserGeneric::onStep() {
    constexpr float swelling = 25, longest = 100;
    if (isActive) ScreenShake::ShakeXY(3, 3, 8, 0);
    currentThickness =
        blend(currentThickness, isActive ? maxThickness : minThickness, swelling * Clock::stepTime);
    const auto hit = physics::ray(object().position(), object().forward(), longest);
    // With nothing within reach, the beam keeps its last scale and its light stays where it was.
    if (!hit) return;
    // The mesh is 1 unit long, so the distance is its scale: a wall 12 units off gives 12.
    object().setLocalScale({currentThickness, currentThickness, hit->distance});
    if (isActive) burn(*hit->collider);
    if (laserHitLight) laserHitLight->object().setPosition(hit->point + axis::up * 0.5f);
}

void LaserGeneric::burn(Collider& struck) {
    const Vec3 here = object().position();
    if (auto* player = struck.object().get<DamageablePlayer>())
        player->ReceiveDamage({.from = here,
                               .at = player->object().position(),
                               .type = Damageable::DamageType::Laser});
}
