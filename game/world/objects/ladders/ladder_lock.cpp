/*
 * Hides all sections but the last in the list, then shows them from the back of the list to the
 * front once the lock opens. If the keys are already unlocked at the start, the whole ladder is
 * there at once, without sounds or glow.
 */
#include "game/world/objects/ladders/ladder_lock.h"

#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/world/signals/base_lock.h"

COMPONENT(LadderLock, Ladder)

void LadderLock::onStart() {
    Ladder::onStart();
    need(*this, lockComponent);
    unlocked = climbable = false;
    for (const Ref<SceneObject>& one : sections)
        parts.push_back({one ? one->getInChildren<MeshRenderer>() : nullptr});
    // Counts down as an index: with four sections it runs 3, 2, 1, 0 and ends at -1. The first,
    // already visible, only lights up.
    sectionCount = int(parts.size()) - 1;
    for (const Section& one : parts)
        if (one.renderer && &one != &parts.back()) one.renderer->setEnabled(false);
    if (lockComponent->KeysAreUnlocked()) unlockAtOnce();
}

void LadderLock::unlockAtOnce() {
    logInfo("Unlock Ladder");
    unlocked = doUnlock = climbable = true;
    sectionCount = -1;
    for (const Section& one : parts)
        if (one.renderer) one.renderer->setEnabled(true);
}

void LadderLock::onFrame() {
    Ladder::onFrame();
    if (!doUnlock && lockComponent->IsUnlocked()) unlocked = doUnlock = true;
    if (!doUnlock) return;
    if (sectionCount >= 0) buildUp();
    fadeGlow();
}

void LadderLock::buildUp() {
    constexpr float interval = 0.05f;  // seconds
    timer -= Clock::frameTime();
    if (timer > 0) return;
    // Adding to the timer instead of setting it carries a late frame's excess over into the next
    // wait.
    timer += interval;
    Section& next = parts[std::size_t(sectionCount)];
    if (next.renderer) next.renderer->setEnabled(true);
    next.glow = 1;
    --sectionCount;
    SoundEngine::Switch("GroundMaterial", "Ladder", &object());
    SoundEngine::Event("Step", &object());
    // Already climbable when index 0 is still to come, one interval later.
    if (sectionCount <= 0) climbable = true;
}

void LadderLock::fadeGlow() {
    static const ValueName value = "_Glow";
    constexpr float fading = 2, brightness = 5;
    for (Section& one : parts) {
        // A glow of 1 is gone after half a second.
        countDown(one.glow, fading * Clock::frameTime());
        if (one.renderer) one.renderer->properties.set(value, one.glow * brightness);
    }
}
