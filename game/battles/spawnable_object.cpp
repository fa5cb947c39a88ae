/*
 * Lets meshes dissolve into view. Spawn remembers their materials and puts on the spawn material,
 * onFrame moves the dissolve amount along the curve, and end puts the old materials back.
 * baseMaterial matches mesh by index, so mesh must keep its length and order after the first
 * Spawn.
 */
#include "game/battles/spawnable_object.h"

#include "engine/core/living.h"
#include "game/actors/damageable_character.h"
#include "game/ai/ai_master.h"

COMPONENT(SpawnableObject, Component, FIELDS(mesh, spawnMaterial, spawnTime, spawnCurve))

namespace {

const ValueName& dissolveAmount() {
    static const ValueName name = "_DissolveAmount";
    return name;
}

}  // namespace

void SpawnableObject::Spawn() {
    constexpr float awakeWithin = 500;
    // Filled only once: a second Spawn during the effect would otherwise remember the spawn
    // material. A missing mesh gets an empty list to keep the indexes in step.
    if (baseMaterial.empty())
        for (const Ref<Drawable>& one : mesh)
            baseMaterial.push_back(one ? one->materials : MaterialList());
    flash(spawnTime);
    if (auto* sleeper = object().get<RangedActivation>()) sleeper->activationRange = awakeWithin;
}

void SpawnableObject::flash(float time) {
    if (time <= 0) return;
    flashTimer = maxFlashTime = time;
    for (Drawable& one : living(mesh)) {
        if (spawnMaterial) one.setMaterial(spawnMaterial);
        // Fully dissolved at once, so that he is not seen whole before the first onFrame.
        one.properties.set(dissolveAmount(), 1.0f);
    }
}

void SpawnableObject::onFrame() {
    if (flashTimer <= 0) return;
    const bool isOver = countDown(flashTimer, Clock::frameTime());
    // With 0.2 of 0.5 seconds left the curve is read at 0.6. The end is a plain 0, whatever the
    // curve says.
    const float missing = isOver ? 0 : spawnCurve(1 - flashTimer / maxFlashTime);
    for (Drawable& one : living(mesh)) one.properties.set(dissolveAmount(), missing);
    if (isOver) end();
}

void SpawnableObject::end() {
    // A hit meanwhile has taken the spawn material for his own.
    if (auto* character = object().get<DamageableCharacter>()) character->resetFlash();
    for (std::size_t i = 0; i < mesh.size(); ++i)
        if (mesh[i]) mesh[i]->materials = baseMaterial[i];
}
