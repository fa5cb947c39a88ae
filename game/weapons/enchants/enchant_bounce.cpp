/*
 * Sends a ghost arrow or bomb on from the place where a shot struck. It finds the wall again with
 * a short ray, turns the flight about its normal and shoots the ghost that way. The ghost carries
 * the number of bounces so far, which ends the chain at maxBounces.
 */
#include "game/weapons/enchants/enchant_bounce.h"

#include "engine/physics/physics.h"
#include "game/core/globals.h"
#include "game/core/spawn_part.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/arrow_bullet.h"

COMPONENT(Enchant_Bounce, _Enchant, FIELDS(ghostArrow, ghostBomb, maxBounces))

void Enchant_Bounce::ActiveArrowAbility(Vec3 point, Vec3 oldVelocity) {
    constexpr float reach = 5;
    const int bounces = currentArrow ? currentArrow->bounceCount : 0;
    if (bounces >= maxBounces || !Globals::instance || !PlayerEquipment::instance) return;
    const Vec3 way = unit(oldVelocity);
    // Starts one unit before the hit, so that the ray doesn't begin inside the wall.
    const auto wall = physics::ray(point - way, way, reach, Globals::instance->hittableLayers);
    if (!wall) return;
    const Vec3 normal = unit(flat(wall->normal));
    // Level ground has no sideways normal to reflect on, so the shot goes back the way it came.
    const Vec3 back = unit(normal == Vec3(0) ? -way : glm::reflect(way, normal));

    const InventoryItem* power = PlayerEquipment::instance->GetLeftHandWeapon();
    const bool isBomb = power && power->id == "bombs";
    if (power && power->id != "arrow" && !isBomb) return;
    currentArrow = spawnPart<ArrowBullet>(isBomb ? ghostBomb : ghostArrow,
                                          wall->point + back * (isBomb ? 2.0f : 1.0f));
    if (!currentArrow) return;
    currentArrow->SetColor(PlayerEquipment::instance->GetArrowColor());
    currentArrow->bounceCount = bounces + 1;
    currentArrow->Shoot(back, isBomb ? 0.9f : 0.5f);
}
