/*
 * Turns an enemy to stone while the player can see him. Every frame a sight test chooses between
 * freeze() and thaw(), which act only when the state changes. What freeze() saves of the body,
 * thaw() puts back, while the materials come from a copy made at the start. As long as he is
 * stone, his invulnerability is renewed each frame and the player may push him.
 */
#include "game/enemies/accessories/ai_statue.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/footing.h"
#include "game/actors/player/player_girth.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_brain.h"
#include "game/core/globals.h"

COMPONENT(AI_Statue, Component, FIELDS(statueMaterial, frozen))

void AI_Statue::onStart() {
    need(*this, brain, dmg, anim, control, body);
    for (Drawable* mesh : object().getAllInChildren<Drawable>())
        if (mesh->shadowCasting != ShadowCasting::off) meshes.push_back(mesh);  // no arcs of light
    for (const Ref<Drawable>& mesh : meshes) baseMaterials.push_back(mesh->materials);
}

void AI_Statue::onFrame() {
    if (brain->IsPaused()) return;  // he stands still anyway
    if (!dmg->IsAlive()) return;
    // Both calls return at once if he is already in that state, so they may run every frame.
    canPlayerSeePoint(object().position()) ? freeze() : thaw();
    if (!frozen) return;
    // Renewed each frame, so it can't run out while he is stone; thaw() ends it at once.
    dmg->invulTimer = 1;
    giveWay();
}

/// He can't be struck, so whoever gets no farther has to push him aside; over no edge, as he would
/// hang in the air there.
void AI_Statue::giveWay() {
    // The instance is there: only a sight test that found a living player leaves `frozen` set
    // here.
    const SceneObject& player = PlayerGlobal::instance->object();
    const auto* girth = player.get<PlayerGirth>();
    const Vec3 place = object().position();
    const bool yields =
        girth && girth->isHeldUp() && !leadsOverEdge(place, place - player.position());
    // While he yields, his own constraints still hold and his height is fixed as well, so he can
    // be slid but not lifted.
    body->frozen = yields ? constraints | Frozen::positionY : Frozen::all;
    body->setVelocity(Vec3(0));
}

bool AI_Statue::canPlayerSeePoint(Vec3 p) const {
    constexpr float fov = 200, allAround = 360;  // by the cosine: 96 degrees to each side
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player || !player->IsAlive()) return false;
    const Vec3 eyes = player->object().position() + axis::up;
    const float ahead = glm::dot(-player->object().forward(), unit(flat(p - eyes)));
    // Straight along the reversed forward gives 360 and a right angle 180, both above the limit of
    // 160; the opposite way gives 0 and is unseen.
    if ((ahead + 1) / 2 * allAround < allAround - fov) return false;
    // Without the globals there are no layers to test, and walls don't hide him.
    return !Globals::instance ||
           !physics::lineBlocked(eyes, p + axis::up, Globals::instance->solidLayers);
}

void AI_Statue::freeze() {
    // A second run would save the stone's own constraints and zero velocity over the real ones.
    if (std::exchange(frozen, true)) return;
    // A flash of the last blow would put the old look back.
    if (auto* character = object().get<DamageableCharacter>()) character->resetFlash();
    const Drawable* first = meshes.empty() ? nullptr : meshes.front().get();
    if (first) logInfo("M: ", first->materials[0].name());
    for (Drawable& mesh : living(meshes)) mesh.setMaterial(statueMaterial);
    if (first) logInfo("Mnew: ", first->materials[0].name());
    anim->speed = 0;
    brain->setEnabled(false);
    control->setEnabled(false);
    constraints = std::exchange(body->frozen, Frozen::all);
    storedVelocity = body->velocity();
    body->setVelocity(Vec3(0));
}

void AI_Statue::thaw() {
    if (!std::exchange(frozen, false)) return;
    dmg->invulTimer = 0;
    // By index, since baseMaterials runs parallel to meshes; a mesh that is gone is skipped
    // without shifting the rest.
    for (std::size_t i = 0; i < meshes.size(); ++i)
        if (meshes[i]) meshes[i]->materials = baseMaterials[i];
    anim->speed = 1;
    brain->setEnabled(true);
    control->setEnabled(true);
    body->frozen = constraints;
    body->setVelocity(storedVelocity);
}
