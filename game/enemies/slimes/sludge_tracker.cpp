#include "game/enemies/slimes/sludge_tracker.h"

#include "game/core/base_key.h"
#include "game/core/sound_engine.h"

COMPONENT(SludgeTracker, Component, FIELDS(count, completeKey) CALLS(AddSludge, RemoveSludge))

/// The music doesn't know which save this is.
void SludgeTracker::onStart() {
    const bool isWon = completeKey && completeKey->IsUnlocked(true);
    SoundEngine::SetState("SewerLevelProgress", isWon ? "PostBoss" : "");
}

void SludgeTracker::AddSludge() {
    ++count;
    logInfo("SludgeTrackerCount: ", count);
}

void SludgeTracker::RemoveSludge() {
    if (--count <= 0) {
        logInfo("SLUDGE BOSS BEAT");
        SoundEngine::SetState("SewerLevelProgress", "PostBoss");
    }
    logInfo("SludgeTrackerCount: ", count);
}
