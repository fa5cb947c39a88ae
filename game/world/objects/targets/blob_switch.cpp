/*
 * Unlocks a key when it is hit in plain view of the player, then flashes and slides aside.
 * ReceiveDamage() starts the flashing and unlocks the key; onFrame() plays both out. The slide
 * depends on the key alone, so a switch whose key is already unlocked at the start moves aside as
 * well.
 */
#include "game/world/objects/targets/blob_switch.h"

#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"

COMPONENT(BlobSwitch, Damageable)

void BlobSwitch::onStart() {
    Damageable::onStart();
    need(*this, key);
    sparkOnHit = false;
    mesh = object().getInChildren<MeshRenderer>();
    if (mesh) baseMaterial = mesh->materials;
    // A copy of its own, so that the colours set in showFlash() don't reach other users of the
    // shared material.
    if (Globals::instance) flashInstance = Globals::instance->whiteFlashMaterial.copy();
    startPos = object().localPosition();
    if (key->IsUnlocked()) visualUnlock();
}

// --- A hit

bool BlobSwitch::ReceiveDamage(const Hit& hit) {
    constexpr float flashTime = 0.05f;
    constexpr int flashes = 5;
    if (!isSeen() || !IsAlive()) return true;
    Damageable::ReceiveDamage(hit);
    flash(flashTime, flashes);
    key->Unlock();
    return true;
}

bool BlobSwitch::isSeen() const {
    if (!PlayerGlobal::instance) return false;
    const Vec3 eyes = PlayerGlobal::instance->object().position() + axis::up;
    const auto hit = physics::ray(eyes, unit(object().position() - eyes));
    if (!hit || !hit->collider) return false;
    logInfo("Hit: ", hit->collider->object().name);
    // The first thing that the ray meets has to be on this very object; even a collider on a child
    // counts as an obstacle.
    return &hit->collider->object() == &object();
}

// --- Its looks

void BlobSwitch::onFrame() {
    constexpr float speed = 30;  // share of the way a second
    // Ends one unit to the side of startPos. At 60 frames a second it covers half of what is left
    // in each frame.
    if (key->IsUnlocked())
        object().setLocalPosition(
            blend(object().localPosition(), startPos - axis::right, speed * Clock::frameTime()));
    if (flashCount > 0) updateFlash();
}

void BlobSwitch::flash(float time, int flashes) {
    logInfo("Start flash");
    flashState = false;
    flashTimer = maxFlashTime = time;
    flashCount = flashes;
    if (mesh && flashInstance) mesh->setMaterial(flashInstance);
    if (Globals::instance) showFlash(Globals::instance->flashColor0);
}

void BlobSwitch::showFlash(Colour colour) {
    constexpr float brightness = 2;
    flashInstance.set("_EmissionColor", colour * brightness);
}

void BlobSwitch::updateFlash() {
    if (!countDown(flashTimer, Clock::frameTime())) return;
    if (Globals::instance)
        showFlash(flashState ? Globals::instance->flashColor1 : Globals::instance->flashColor2);
    flashTimer = maxFlashTime;
    flashState = !flashState;
    // With 5 flashes of 0.05 s the colours run 0, 2, 1, 2, 1; the fifth countdown puts the old
    // materials back after about 0.25 s.
    if (--flashCount == 0 && mesh) mesh->materials = baseMaterial;
}
