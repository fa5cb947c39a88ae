/*
 * Holds two kinds of breakable box, both of which replace the strength of a blow before they pass
 * it to the base class. One takes the same damage from each blow that can hurt it and hides planks
 * at random. The other has a mesh for each stage of damage and shows the one that fits its
 * remaining health.
 */
#include "game/world/objects/breakables/crate.h"

#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"

COMPONENT(Crate, DamageableCharacter, FIELDS(removePlanksPerHit))
COMPONENT(DamageableCrate, DamageableCharacter, FIELDS(meshIndex))

// --- Crate

void Crate::onStart() {
    DamageableCharacter::onStart();
    shrapnel = object().getInChildren<ParticleSystem>();
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) planks.push_back(one);
}

bool Crate::ReceiveDamage(const Hit& hit) {
    constexpr float damage = 1.05f;  // a point, whatever the rounding
    if (!IsAlive()) return false;
    logInfo("SMASH CRATE: ", enumName(hit.type));
    // A blow of the wrong kind still counts as received, but costs no health and no planks.
    if (!CanGetHitByDamageType(hit.type)) return true;
    Hit felt = hit;
    felt.damage = damage;
    DamageableCharacter::ReceiveDamage(felt);
    // Planks stay in the list once hidden, so the same one can be drawn again and fewer than
    // removePlanksPerHit may vanish.
    for (int i = 0; i < removePlanksPerHit && !planks.empty(); ++i)
        if (Drawable* plank = planks[std::size_t(chance().range(0, int(planks.size())))].get())
            plank->setEnabled(false);
    if (shrapnel) shrapnel->emit(chance().range(5, 10));
    return true;
}

void Crate::onCollisionEnter(const Collision& collision) {
    constexpr float hardLanding = -4, fatal = 99;
    // Only a downward speed above 4 counts; exactly 4 is still a soft landing.
    if (collision.relativeVelocity.y >= hardLanding) return;
    logInfo("Crate collision: ", object().name);
    const Vec3 here = object().position();
    ReceiveDamage({.damage = fatal, .poise = fatal, .from = here});
}

// --- DamageableCrate

void DamageableCrate::onStart() {
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) {
        // The list is empty only for the first mesh, so that one is shown and the others start
        // hidden.
        one->setEnabled(stages.empty());
        stages.push_back(one);
    }
    // One point of health for each stage, set before the base class starts.
    maxHealth = float(stages.size());
    DamageableCharacter::onStart();
}

void DamageableCrate::show(bool on) {
    const auto index = std::size_t(meshIndex);
    // An index past the end shows nothing, as after the last stage.
    if (index < stages.size() && stages[index]) stages[index]->setEnabled(on);
}

bool DamageableCrate::ReceiveDamage(const Hit& hit) {
    constexpr float oneStage = 1;  // at most, however hard the blow
    Hit felt = hit;
    felt.damage = std::min(hit.damage, oneStage);
    DamageableCharacter::ReceiveDamage(felt);
    show(false);
    // With 4 stages, 3 points left give index 1, and so do 2.5, since a part of a point counts as
    // a whole. At 0 the index is 4: no mesh is shown and the result is false.
    meshIndex = int(stages.size()) - int(std::ceil(currentHealth));
    show(true);
    return meshIndex < int(stages.size());
}
