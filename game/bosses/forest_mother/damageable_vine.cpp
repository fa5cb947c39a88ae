/*
 * Counts the touches between a vine's parts and the player, hurts him while the vine may strike,
 * and counts the hits that break it. SetDoDamage and SetTakeDamage open and close these two sides
 * independently of each other. Breaking tells the master and makes the vine deaf to further hits
 * until SetTakeDamage(false) mends it. Colour and cracks go into the properties of its drawables,
 * and the cracks follow the master's health.
 */
#include "game/bosses/forest_mother/damageable_vine.h"

#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/bosses/forest_mother/forest_mother.h"

COMPONENT(DamageableVine, DamageableCharacter,
          FIELDS(master, maxVineHP, right, particlePrefab, doDamage, takeDamage)
              CALLS(SetDoDamage, SetTakeDamage, BurstParticles, Generate))

namespace {

const Colour brokenColour{0.5f, 0.5f, 0.5f, 1};

}  // namespace

void DamageableVine::onStart() {
    DamageableCharacter::onStart();
    playDefaultEnemyKillSound = false;
    vineHp = maxVineHP;
    for (ParticleSystem* one : object().getAllInChildren<ParticleSystem>())
        particles.emplace_back(one);
}

// --- It strikes

void DamageableVine::SetDoDamage(bool on) {
    doDamage = on;
    // A part that touched him before the strike began sent its HandleCollision while doDamage was
    // still false, so that blow is dealt here.
    if (doDamage && touches > 0) hurtPlayer();
}

void DamageableVine::HandleCollision(Collider& /*touching*/, Damageable& from) {
    fromVine = &from;
    ++touches;
    if (doDamage) hurtPlayer();
}

void DamageableVine::HandleTriggerExit(Collider& /*touching*/, Damageable& /*from*/) {
    // Never below zero: at -1 the next real touch would bring the count only to 0, and SetDoDamage
    // would miss it.
    touches = std::max(touches - 1, 0);
}

void DamageableVine::hurtPlayer() {
    constexpr float damage = 1, poiseDamage = 5;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    Damageable* health = player ? player->object().get<Damageable>() : nullptr;
    if (!health || !fromVine) return;
    if (health->ReceiveDamage({.damage = damage,
                               .poise = poiseDamage,
                               .from = fromVine->object().position(),
                               .at = player->object().position()}) &&
        master)
        master->VineDidDamage();
}

void DamageableVine::BurstParticles(float likely) {
    for (ParticleSystem& one : living(particles))
        if (likely > chance().value()) one.emit(1);
}

// --- It is struck

void DamageableVine::SetTakeDamage(bool on) {
    takeDamage = on;
    if (on) return;
    broken = false;
    setColour(Colour::white);
}

bool DamageableVine::ReceiveDamage(const Hit& hit) {
    constexpr float cost = 1;  // given back at once
    if (!takeDamage || broken || hit.damage <= 0) return true;
    Hit felt = hit;
    // A hit of 10 is passed on as 1, so a strong blow breaks the vine no sooner than a weak one.
    // With maxVineHP at 4, the fourth accepted hit calls snap.
    felt.damage = cost;
    if (!DamageableCharacter::ReceiveDamage(felt)) return true;
    applyHealthChange(cost);
    if (--vineHp <= 0) snap();
    return true;
}

void DamageableVine::snap() {
    broken = true;
    // The count is full again for the next round, while `broken` keeps hits out until then.
    vineHp = maxVineHP;
    setColour(brokenColour);
    if (master) master->VineBroke(right);
}

// --- How it looks

void DamageableVine::setColour(Colour colour) {
    static const ValueName name = "_Color";
    for (Drawable& drawable : living(mesh)) drawable.properties.set(name, colour);
}

void DamageableVine::setCrackAmount(float) {
    static const ValueName cracked = "_Cracked";
    // With the master at 70 percent the amount is 0.3, whatever argument was passed; without a
    // master it is 1.
    const float amount = master ? 1 - master->GetCurrentHealthPercent() : 1;
    for (Drawable& drawable : living(mesh)) drawable.properties.set(cracked, amount);
}

void DamageableVine::Generate() {
    constexpr int longest = 200;
    const auto isEffect = [](const SceneObject& one) { return one.get<ParticleSystem>(); };
    const auto nextLink = [&](const SceneObject& link) -> SceneObject* {
        for (SceneObject& child : link.children())
            if (!isEffect(child)) return &child;
        return nullptr;
    };
    logInfo("Build vines");
    int depth = 0;
    // The walk starts below the vine's own object and follows the first child without a
    // ParticleSystem. A prefab whose root had none would not be removed by the next run, and could
    // be taken for a link.
    for (SceneObject* link = nextLink(object()); link && depth < longest; link = nextLink(*link)) {
        for (SceneObject& child : link->children())
            if (isEffect(child)) child.destroy();
        spawn(particlePrefab, link);
        logInfo('[', link->name, "] Build vine: ", depth++);
    }
}
