/*
 * Keeps the attacks and models of one weapon in step. At start it notes the model's scale, applies
 * the sword upgrade if the inventory holds one, and takes the glow colour and the sound state from
 * the weapon's own settings. From then on WeaponControl hands it a bone for each model to follow,
 * asks whether another swing may begin, and can turn it into a ragdoll, which ends the object.
 */
#include "game/weapons/melee/weapon_attack_references.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/weapon.h"

COMPONENT(WeaponAttackReferences, Component,
          FIELDS(soundWeaponType, lightAttack, heavyAttack, rollAttack, hookshotAttack, showWeapons,
                 walk, plungeOffset, mainWeaponModel, offhandWeaponModel, ragdollPrefab))

void WeaponAttackReferences::onStart() {
    need(*this, lightAttack, mainWeaponModel, ragdollPrefab);
    // Noted before SetUpgraded can run below, because that multiplies this scale.
    coreModelScale = mainWeaponModel->localScale();
    if (Inventory::instance && Inventory::instance->GetItemCount("upgrade_sword") > 0)
        SetUpgraded();
    SetModelColor(lightAttack->color);
    SoundEngine::SetState("Weapon", soundWeaponType);
}

void WeaponAttackReferences::UpdateVisuals(const SceneObject* mainBone,
                                           const SceneObject* offhandBone) {
    lightAttack->SetHeavy(walk == WalkType::Heavy);
    mainWeaponModel->setPose(mainBone->position(), mainBone->rotation());
    if (offhandWeaponModel && offhandBone)
        offhandWeaponModel->setPose(offhandBone->position(), offhandBone->rotation());
}

void WeaponAttackReferences::ShowWeapons(bool on) {
    for (SceneObject& model : living({mainWeaponModel, offhandWeaponModel}))
        model.setOn(on || showWeapons);
}

void WeaponAttackReferences::SetUpgraded() {
    constexpr Vec3 larger{1.4f, 1.1f, 1.2f};
    upgraded = true;
    for (_Weapon& attack : living({lightAttack, heavyAttack, rollAttack})) attack.SetUpgraded();
    // Works from the noted scale, so a second call doesn't enlarge it further: (1, 1, 1) gives
    // (1.4, 1.1, 1.2) both times.
    mainWeaponModel->setLocalScale(coreModelScale * larger);
}

void WeaponAttackReferences::SetModelColor(Colour c) {
    for (MeshRenderer* mesh : mainWeaponModel->getAllInChildren<MeshRenderer>())
        mesh->properties.set("_GlowColor", c);
}

void WeaponAttackReferences::BecomeRagdoll(Vec3 dir) {
    constexpr float upwards = 5;
    const Ref<SceneObject> made =
        spawn(ragdollPrefab, mainWeaponModel->position(), mainWeaponModel->rotation());
    if (auto* body = made->get<Body>()) body->setVelocity(dir + axis::up * upwards);
    // Last, as the ragdoll takes its pose from the model that goes with this object.
    object().destroy();
}

bool WeaponAttackReferences::CanFinishSlash() const {
    const auto isActive = [](const Ref<_Weapon>& attack) {
        return attack && attack->IsSlashActive();
    };
    // Asks about the first steps only, so a new light attack can begin while the old swing's
    // slashTimer still runs. An attack the weapon lacks counts as idle.
    return !isActive(lightAttack) && !isActive(heavyAttack) && !isActive(rollAttack);
}

float WeaponAttackReferences::GetPlungingDamage() const {
    constexpr float stronger = 2;
    return lightAttack->baseDamage * Inventory::GetMeleeDamageModifier() * stronger;
}

void WeaponAttackReferences::DidDamageWithWeapon() {
    const bool isUmbrella = soundWeaponType == "Umbrella";
    GameSave::GetSaveData()->IncreaseCountKey(
        isUmbrella ? "slash_counter_umb" : "slash_counter_non_umb", 1);
}
