#include "game/examples/weapon_stand.h"

#include "game/weapons/player_equipment.h"

COMPONENT(WeaponStand, ButtonTarget, FIELDS(weaponId))

void WeaponStand::Trigger() {
    ButtonTarget::Trigger();
    if (PlayerEquipment::instance) PlayerEquipment::instance->SetRightHandWeapon(weaponId, true);
    Reset();  // it always has another one
}
