/*
 * Starts coroutines, resumes them from frame to frame and drops them when they end. A wait leaves
 * its innermost coroutine and its condition in the shared RoutineState, where resumeAll() looks to
 * decide whom to wake. Stopping a routine by its handle sets a flag there; its frame is destroyed
 * when the list is next swept.
 */
#include "engine/core/routine.h"

#include <exception>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/log.h"

namespace {

struct Running {
    Routine routine;
    std::shared_ptr<RoutineState> state;
};

std::vector<std::unique_ptr<Running>>& all() {
    static auto& running = *new std::vector<std::unique_ptr<Running>>;
    return running;
}

void report(RoutineState& state) {
    try {
        std::rethrow_exception(std::exchange(state.failure, nullptr));
    } catch (const std::exception& failure) {
        logFailure(state.owner.get(), failure.what());
    }
}

/// A condition that throws ends its routine like any other line of it.
bool isReady(RoutineState& state) {
    if (!state.ready) return true;
    try {
        return state.ready(state.condition);
    } catch (...) {
        state.failure = std::current_exception();
        state.finished = true;
        report(state);
        return false;
    }
}

void resume(RoutineState& state) {
    state.lastFrame = Clock::frameCount();
    // This may be a nested routine; when it ends, its caller goes on within this same call.
    state.innermost.resume();
    if (state.failure) report(state);
}

}  // namespace

void RoutineHandle::stop() {
    if (state) state->stopAsked = true;
}

RoutineHandle Routines::start(Tracked& owner, Routine routine) {
    auto state = std::make_shared<RoutineState>();
    state->owner = &owner;
    state->innermost = routine.handle;
    // Must come before resume(): the first wait writes through this pointer, and so does the end
    // of the routine.
    routine.handle.promise().state = state.get();
    resume(*state);
    if (!state->finished)
        all().push_back(std::make_unique<Running>(Running{std::move(routine), state}));
    return RoutineHandle(state);
}

void Routines::resumeAll() {
    // By index: a routine may start others. Those that started in this frame have had their turn.
    for (std::size_t i = 0; i < all().size(); ++i) {
        // The state lies on the heap, so this reference stays good when a routine starts others
        // and the list grows.
        RoutineState& state = *all()[i]->state;
        if (state.hasEnded() || state.lastFrame == Clock::frameCount()) continue;
        if (isReady(state)) resume(state);
    }
    std::erase_if(all(), [](const auto& one) { return one->state->hasEnded(); });
}

void Routines::stopAll() {
    // Handles may outlive the list, so the states are marked as finished; the frames go at the
    // closing brace.
    auto ending = std::move(all());
    all().clear();
    for (const auto& one : ending) one->state->finished = true;
}
