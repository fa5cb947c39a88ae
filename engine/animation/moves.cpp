#include "engine/animation/moves.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"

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
        awaited.patience -= Clock::stepTime;
        if (awaited.patience > 0) return doMeanwhile(state);
        logError(owner.path(), ": no clip calls \"", awaited.call, "\"; the move goes on");
    }
    run(state);
}

void Moves::hear(std::string_view call) {
    if (!state->isRunning && !call.empty() && call == state->awaited.call) run(state);
}

void Moves::doMeanwhile(std::shared_ptr<State> state) {
    state->isRunning = true;
    state->awaited.meanwhile(state->awaited.what);
    state->isRunning = false;
    if (state->isReplaced) run(state);
}

void Moves::run(std::shared_ptr<State> state) {
    std::exception_ptr failure;
    do {
        if (std::exchange(state->isReplaced, false)) {
            state->now = std::exchange(state->next, {});
            state->awaited = {state->now.handle};
            if (state->now.handle) state->now.handle.promise().awaited = &state->awaited;
        }
        const Awaited over = std::exchange(state->awaited, {});
        if (!over.waiting) break;
        state->isRunning = true;
        over.waiting.resume();
        state->isRunning = false;
        const Move::Handle now = state->now.handle;
        if (now.done() && !failure) failure = std::exchange(now.promise().failure, {});
    } while (state->isReplaced);
    if (failure) std::rethrow_exception(failure);
}
