#include "game/weapons/powers/weapon_offhand_control.h"

#include "game/actors/player/player_animation.h"
#include "game/weapons/inventory_item.h"

COMPONENT(_ArrowPower, Component)
COMPONENT(WeaponOffhandControl, Component, FIELDS(crosshair))

void WeaponOffhandControl::SetWeapon(InventoryItem& item) {
    if (item.itemType != InventoryItem::Type::EquipLeftHand) return;
    currentWeaponitem = &item;
    const PlayerAnimation* hands = object().getInChildren<PlayerAnimation>();
    if (!item.prefab || !hands) return;
    if (arrowPower) arrowPower->object().destroy();
    SceneObject& made = *spawn(item.prefab, object().position(), noTurn, &hands->object());
    made.setLocalPosition(Vec3(0));
    made.setLocalRotation(turnAbout(axis::up, 180));
    arrowPower = made.get<_ArrowPower>();
    if (arrowPower) arrowPower->SetColor(color);
}

void WeaponOffhandControl::CheckUpgrades() {
    if (arrowPower) arrowPower->CheckUpgrades();
}

void WeaponOffhandControl::Cancel() {
    if (arrowPower) arrowPower->Cancel();
}

void WeaponOffhandControl::SetColor(Colour c) {
    color = c;
    if (arrowPower) arrowPower->SetColor(c);
}

Colour WeaponOffhandControl::GetCurrentWeaponColor() const {
    return arrowPower ? arrowPower->GetColor() : Colour::black;
}
