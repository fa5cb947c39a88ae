#include "game/world/objects/platforms/dissolving_platforms.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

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
    for (const Ref<MeshRenderer>& mesh : meshes)
        if (mesh) mesh->properties.set(amount, dissolve);
}

void DissolvingPlatform::fade(bool toSolid) {
    const float target = toSolid ? 0.0f : 1.0f;
    if (dissolve == target) return;
    dissolve = fadeTime > 0 ? moveTowards(dissolve, target, Clock::frameTime() / fadeTime) : target;
    showDissolve();
}

void DissolvingPlatform::activateUnlock() {
    key.clear();
    invertLock = useOrSwitch = false;  // no key at all opens it then
    Unlock(false);
}

// --- Solid while it is locked

void ActivationPlatform::onStart() {
    DissolvingPlatform::onStart();
    col = object().get<Collider>();
}

void ActivationPlatform::doUnlock() {
    localUnlocked = true;
    timer = dissappearDelay;
}

void ActivationPlatform::doLock() {
    if (std::exchange(localUnlocked, false)) timer = appearDelay;
}

void ActivationPlatform::onFrame() {
    BaseLock::onFrame();
    if (timer >= 0) timer -= Clock::frameTime();
    if (timer >= 0) return;
    fade(!unlocked);
    if (col) col->setEnabled(!unlocked);
}

// --- Either way

void PlatformLock::onStart() {
    for (Collider* one : object().getAllInChildren<Collider>(true)) col.push_back(one);
    makeSolid(fadeOutOnLock);
    dissolve = fadeOutOnLock ? 0 : 1;
    DissolvingPlatform::onStart();
    if (unlockKey && unlockKey->IsUnlocked()) activateUnlock();
}

void PlatformLock::makeSolid(bool solid) const {
    for (const Ref<Collider>& one : col)
        if (one) one->setEnabled(solid);
}

void PlatformLock::onStep() {
    if (unlockKey && unlockKey->IsUnlocked() && !unlocked && timer <= 0) {
        if (unlockDelay <= 0) return activateUnlock();
        timer = unlockDelay;
    }
    if (countDown(timer, Clock::frameTime())) activateUnlock();
}

void PlatformLock::onFrame() {
    BaseLock::onFrame();
    fade(unlocked == fadeOutOnLock);
    for (const Ref<MeshRenderer>& mesh : meshes)
        if (mesh) mesh->setEnabled(dissolve < 1);
}
