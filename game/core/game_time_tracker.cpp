/*
 * Sums the clock's step time into a running total, which SetTime can replace.
 */
#include "game/core/game_time_tracker.h"

COMPONENT(GameTimeTracker, Component)

void GameTimeTracker::onCreate() { instance = this; }

void GameTimeTracker::onStep() { totalTime += Clock::stepTime; }

void GameTimeTracker::SetTime(float value) {
    logInfo("Setting GameTime: ", value);
    totalTime = value;
}
