/*
 * Spawns a drop, then waits out its interval before the next one or the change of scene.
 */
#include "game/examples/dripper.h"

COMPONENT(Dripper, Component, FIELDS(drop, count, interval, nextScene))

Routine Dripper::drip() {
    for (int i = 0; i < count; ++i) {
        spawn(drop, object().position());
        const float next = Clock::time() + interval;
        co_await until([next] { return Clock::time() >= next; });
    }
    if (!nextScene.empty()) scenes::load(nextScene);
}
