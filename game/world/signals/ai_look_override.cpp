/*
 * Diverts the listed characters' looks when the lock opens: doUnlock saves each one's target, flag
 * and range in staring and sets new ones, and onFrame puts the old ones back when the timer runs
 * out.
 */
#include "game/world/signals/ai_look_override.h"

#include "engine/core/living.h"
#include "game/ai/ai_look_at_ik.h"

COMPONENT(AILookOverride, BaseLock, FIELDS(lookIk, tempTarget, lookTime))

void AILookOverride::onStart() { didUnlock = KeysAreUnlocked(); }

void AILookOverride::doUnlock() {
    constexpr float farEnough = 50;
    // Keys that are unlocked at the start set didUnlock there, so nobody stares then.
    if (didUnlock || lookIk.empty()) return;
    logInfo("Look override UNLOCK: ", object().name);
    didUnlock = true;
    timer = lookTime;
    for (AILookAtIK& look : living(lookIk)) {
        if (!look.object().isOnInScene()) continue;
        logInfo("Look override: ", look.object().name);
        // Read before the calls below change these values.
        staring.push_back({&look, look.GetLookTarget(), look.alwaysLookAtPlayer, look.range});
        look.SetAlwaysLookAtPlayer(false);
        look.SetLookTargetLerped(tempTarget.get(), true);
        look.range = farEnough;
    }
}

void AILookOverride::onFrame() {
    BaseLock::onFrame();
    if (!countDown(timer, Clock::frameTime())) return;
    for (const Before& before : staring) {
        // A character may have gone while the time ran.
        if (!before.look) continue;
        before.look->SetLookTargetLerped(before.target.get(), false);
        before.look->SetAlwaysLookAtPlayer(before.alwaysLookAtPlayer);
        before.look->range = before.range;
    }
    staring.clear();
}
