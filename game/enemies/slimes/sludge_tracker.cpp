/*
 * Adds and removals move one count that starts at 1; pieces must be added before their parent is
 * removed, or the music switches early.
 */
#include "game/enemies/slimes/sludge_tracker.h"

#include "game/core/sound_engine.h"

COMPONENT(SludgeTracker, Component, FIELDS(count) CALLS(AddSludge, RemoveSludge))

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
