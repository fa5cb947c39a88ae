/*
 * Turns a whole block into flying debris on a strong enough explosion. The pieces are collected
 * and switched off at the start; ReceiveDamage() then swaps the block's collider, navigation cut
 * and mesh for them, and onFrame() shrinks them from then on. The destroyed flag guards both: it
 * stops a second break and lets the shrinking begin.
 */
#include "game/world/objects/set_pieces/smash_cube.h"

#include "engine/core/living.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(SmashCube, Damageable,
          FIELDS(key, shineMesh, hiddenSecret, solidSecret, destroyCompletely, destroyed))

void SmashCube::onStart() {
    Damageable::onStart();
    for (Body* piece : object().getAllInChildren<Body>(true)) {
        pieces.push_back(piece);
        piece->object().setOn(false);
    }
    if (hiddenSecret) hiddenSecret->setEnabled(false);
    // An unlocked key means that it was broken before: the secrets are set as after a break, but
    // nothing flies.
    if (!key || !key->IsUnlocked()) return;
    open();
    object().destroy();
}

void SmashCube::open() {
    destroyed = true;
    if (hiddenSecret) hiddenSecret->setEnabled(true);
    if (solidSecret) solidSecret->setOn(false);
}

bool SmashCube::ReceiveDamage(const Hit& hit) {
    constexpr float enough = 2;
    if (destroyed || hit.poise < enough || hit.type != DamageType::Explosion) return true;
    logInfo("SMASH CUBE");
    open();
    if (Collider* whole = object().get<Collider>()) whole->setEnabled(false);
    if (NavMeshCut* cut = object().get<NavMeshCut>()) cut->setEnabled(false);
    if (Drawable* mesh = object().get<Drawable>()) mesh->setEnabled(false);
    if (shineMesh) shineMesh->setEnabled(false);
    hurl(hit.at);
    SoundEngine::Event("CrackedBlockBreak", &object());
    if (key) key->Unlock();
    return true;
}

void SmashCube::hurl(Vec3 from) {
    constexpr float speed = 10, upwards = 0.2f;
    for (Body& piece : living(pieces)) {
        piece.object().setOn(true);
        piece.isKinematic = false;
        // The lift is added before scaling: a piece exactly sideways of the blast gets 10 sideways
        // and 2 up.
        piece.setVelocity((unit(piece.object().position() - from) + axis::up * upwards) * speed);
    }
}

void SmashCube::onFrame() {
    const float smallest = destroyCompletely ? 0 : 0.5f;
    if (!destroyed || shrinkTween == smallest) return;
    // Falls from 1 by 1 a second: half size after 0.5 s, or gone with the whole object after 1 s.
    shrinkTween = moveTowards(shrinkTween, smallest, Clock::frameTime());
    if (shrinkTween == 0) return object().destroy();
    for (Body& piece : living(pieces)) piece.object().setLocalScale(Vec3(shrinkTween));
}
