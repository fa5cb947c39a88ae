/*
 * Fades platforms in or out with their lock and keeps look and collision apart: dissolve drives
 * the material, makeSolid the colliders. The onFrame of both kinds works out whether the platform
 * should be solid now and passes that to fade and makeSolid, frame after frame, so a refused
 * makeSolid is tried again. ActivationPlatform waits out a delay before that, while PlatformLock
 * lets a second key open it for good through activateUnlock.
 */
#include "game/world/objects/platforms/dissolving_platforms.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/world/objects/platforms/carry.h"

COMPONENT(DissolvingPlatform, BaseLock, FIELDS(fadeTime) CALLS(activateUnlock))
COMPONENT(ActivationPlatform, DissolvingPlatform, FIELDS(dissappearDelay, appearDelay))
COMPONENT(PlatformLock, DissolvingPlatform, FIELDS(unlockKey, unlockDelay, fadeOutOnLock))

// --- What they share

void DissolvingPlatform::onStart() {
    static const ValueName offset = "_DissolveTexOffset";
    for (MeshRenderer* mesh : object().getAllInChildren<MeshRenderer>(true)) {
        meshes.push_back(mesh);
        // So that neighbours don't dissolve alike.
        if (mesh->materials[0].knows(offset))
            mesh->properties.set(offset, Vec2(chance().value(), chance().value()));
    }
    showDissolve();
}

void DissolvingPlatform::showDissolve() const {
    static const ValueName amount = "_DissolveAmount";
    for (MeshRenderer& mesh : living(meshes)) mesh.properties.set(amount, dissolve);
}

void DissolvingPlatform::fade(bool toSolid) {
    const float target = toSolid ? 0.0f : 1.0f;
    if (dissolve == target) return;
    // With a fadeTime of 2, a frame of 0.1 seconds moves it by 0.05; a fadeTime of 0 jumps and
    // avoids the division.
    dissolve = fadeTime > 0 ? moveTowards(dissolve, target, Clock::frameTime() / fadeTime) : target;
    showDissolve();
}

void DissolvingPlatform::makeSolid(Collider& col, bool solid) {
    const auto* box = dynamic_cast<const BoxCollider*>(&col);
    // Only a collider that is off gets the test; one already on stays on, whoever touches it.
    const bool comesBack = solid && !col.isEnabled();
    if (comesBack && box && wouldEnclose(*box, {col.object().position(), col.object().rotation()}))
        return;
    col.setEnabled(solid);
}

void DissolvingPlatform::activateUnlock() {
    key.clear();
    invertLock = useOrSwitch = false;  // no key at all opens it then
    Unlock(false);
}

// --- Solid while it is locked

void ActivationPlatform::onStart() {
    DissolvingPlatform::onStart();
    need(*this, col);
}

void ActivationPlatform::doUnlock() {
    localUnlocked = true;
    timer = dissappearDelay;
}

void ActivationPlatform::doLock() {
    // A repeated doLock doesn't start the delay afresh.
    if (std::exchange(localUnlocked, false)) timer = appearDelay;
}

void ActivationPlatform::onFrame() {
    BaseLock::onFrame();
    // Runs on until it is below 0, so a delay of 0 still takes one frame.
    if (timer >= 0) return void(timer -= Clock::frameTime());
    fade(!unlocked);
    makeSolid(*col, !unlocked);
}

// --- Either way

void PlatformLock::onStart() {
    for (Collider* one : object().getAllInChildren<Collider>(true)) col.push_back(one);
    for (const Ref<Collider>& one : col) one->setEnabled(fadeOutOnLock);
    // Begins as if open, whatever the lock says; a locked one changes over in its first frames.
    // This comes before the base's onStart, which shows it.
    dissolve = fadeOutOnLock ? 0 : 1;
    DissolvingPlatform::onStart();
    if (unlockKey && unlockKey->IsUnlocked()) activateUnlock();
}

void PlatformLock::onStep() {
    // The test of timer keeps a running delay from being set anew in the next step.
    if (unlockKey && unlockKey->IsUnlocked() && !unlocked && timer <= 0) {
        if (unlockDelay <= 0) return activateUnlock();
        timer = unlockDelay;
    }
    if (countDown(timer, Clock::frameTime())) activateUnlock();
}

void PlatformLock::onFrame() {
    BaseLock::onFrame();
    const bool isSolid = unlocked == fadeOutOnLock;
    fade(isSolid);
    for (Collider& one : living(col)) makeSolid(one, isSolid);
    for (MeshRenderer& mesh : living(meshes)) mesh.setEnabled(dissolve < 1);
}
