/*
 * Plays out the remains of the redeemer. Each frame advances a scaled timer, which frees the
 * bodies one by one at their drop times; once none is left hanging, the meshes get their
 * dissolving materials, and a second clock drives the dissolve until the object is destroyed and
 * its key unlocked. Apart from that, a small component swaps the soul and its light for an
 * absorber at the same spot.
 */
#include "game/bosses/redeemer/redeemer_corpse.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(RedeemerCorpse, Component, FIELDS(bodies, dropTime, meshes, materials, timeScaler))
COMPONENT(RedeemerSoul, Component, FIELDS(soulObject, lightObject, absorber) CALLS(Eject))

void RedeemerCorpse::onStart() {
    need(*this, completeKey);
    if (dropTime.size() != bodies.size() || materials.size() != meshes.size())
        logError(path(), ": needs a dropTime for each body and a material for each mesh");
    // Keeps the paired lists equal in length for the index loops. A body without a drop time gets
    // 0 and falls as soon as the timer runs.
    dropTime.resize(bodies.size());
    materials.resize(meshes.size());
    for (Drawable* one : object().getAllInChildren<Drawable>()) one->properties.set("_Cracked", 0);
}

void RedeemerCorpse::onFrame() {
    constexpr float pace = 0.25f;  // a second
    static const ValueName amount = "_DissolveAmount";
    timer += Clock::frameTime() / timeScaler;
    if (!dropPieces()) return;
    if (!std::exchange(matSwitch, true)) startDissolving();
    // Starts at -0.1, so at 0.25 a second the pieces lie whole for 0.4 seconds, then take 4 more
    // to vanish.
    dissolve += pace * Clock::frameTime();
    for (Drawable& one : living(meshes))
        if (dissolve > 0) one.properties.set(amount, dissolve);
    if (dissolve < 1) return;
    object().destroy();
    completeKey->Unlock();
}

/// Whether all have fallen.
bool RedeemerCorpse::dropPieces() {
    bool all = true;
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        if (timer <= dropTime[i]) {
            // The kinematic flag marks a piece as still hanging, so each one is freed and heard
            // once. Empty entries count as fallen.
            all = false;
        } else if (bodies[i] && bodies[i]->isKinematic) {
            bodies[i]->isKinematic = false;
            SoundEngine::Event("RedeemerDeath_PieceDetach", &object());
        }
    }
    return all;
}

void RedeemerCorpse::startDissolving() {
    logInfo("Dissolve begin");
    SoundEngine::Event("RedeemerDeath_DissolveStart", &object());
    for (std::size_t i = 0; i < meshes.size(); ++i)
        if (meshes[i] && materials[i]) meshes[i]->setMaterial(materials[i]);
}

void RedeemerSoul::onStart() { need(*this, absorber, lightObject, soulObject); }

void RedeemerSoul::Eject() {
    soulObject->setOn(false);
    lightObject->setOn(false);
    absorber->setPosition(soulObject->position());
    absorber->setOn(true);
}
