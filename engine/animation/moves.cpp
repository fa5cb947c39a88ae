/*
 * Drives one coroutine at a time through a shared State. begin() only leaves a request there;
 * run() swaps it in and resumes whatever waits. step() serves waits for the next step and watches
 * over waits for a clip, which hear() ends. The static methods hold the State themselves, so it
 * outlives an owner that is destroyed meanwhile.
 */
#include "engine/animation/moves.h"

#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"

Move wait(float seconds) {
    while (seconds > 0) {
        co_await nextStep;
        countDown(seconds, Clock::stepTime);
    }
}

void Moves::begin(Move move) {
    state->next = std::move(move);
    state->isReplaced = true;
    if (!state->isRunning) run(state);
}

void Moves::step() {
    Awaited& awaited = state->awaited;
    if (!awaited.call.empty()) {
        if (isCutOff()) return replace(state, instead);
        awaited.patience -= Clock::frameTime();
        if (awaited.patience > 0) return doMeanwhile(state);
        logError(owner.path(), ": no clip calls \"", awaited.call, '"');
        return replace(state, instead);
    }
    run(state);
}

/// Its clip has begun, and no longer plays.
bool Moves::isCutOff() {
    const std::string_view call = state->awaited.call;
    const auto* animator = owner.object().get<Animator>();
    const bool isComing = animator && animator->willCall(call);
    // Only a call that was coming at the last look and no longer is counts as cut off; a clip that
    // hasn't begun yet doesn't.
    const bool wasComing = std::exchange(state->awaited.isComing, isComing);
    if (!wasComing || isComing) return false;
    logInfo(owner.path(), ": the clip that calls \"", call, "\" was cut off");
    return true;
}

void Moves::replace(std::shared_ptr<State> state, std::function<void()> instead) {
    // Marked as running, so that a begin() in `instead` is only noted, and run() starts it.
    // Without one, run() resumes the old move.
    state->isRunning = true;
    if (instead) instead();
    state->isRunning = false;
    run(state);
}

void Moves::hear(std::string_view call) {
    if (!state->isRunning && !call.empty() && call == state->awaited.call) run(state);
}

void Moves::doMeanwhile(std::shared_ptr<State> state) {
    state->isRunning = true;
    // `what` points into the waiting coroutine, which a begin() from here must not destroy before
    // this returns.
    state->awaited.meanwhile(state->awaited.what);
    state->isRunning = false;
    if (state->isReplaced) run(state);
}

void Moves::run(std::shared_ptr<State> state) {
    std::exception_ptr failure;
    do {
        if (std::exchange(state->isReplaced, false)) {
            // The assignment swaps, so the old move dies with the temporary at the end of this
            // line.
            state->now = std::exchange(state->next, {});
            state->awaited = {state->now.handle};
            if (state->now.handle) state->now.handle.promise().awaited = &state->awaited;
        }
        // Emptied before resuming, because the move writes its next wait here; one that has ended
        // leaves it empty.
        const Awaited over = std::exchange(state->awaited, {});
        if (!over.waiting) break;
        state->isRunning = true;
        over.waiting.resume();
        state->isRunning = false;
        const Move::Handle now = state->now.handle;
        // The first failure is kept until the loop ends, so a move that was begun meanwhile still
        // gets its run.
        if (now.done() && !failure) failure = std::exchange(now.promise().failure, {});
    } while (state->isReplaced);
    if (failure) std::rethrow_exception(failure);
}
