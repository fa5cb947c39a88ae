#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "engine/scene/world.h"

namespace Halvane {

/// Runs jobs one after another on a thread of its own. What has been asked for is still done when
/// the program ends.
class SdkWorker {
public:
    static void Run(std::function<void()> job);
};

/// The result of an asynchronous operation: completed once, from any thread, and polled on the
/// main thread. Never completed in the frame that asked for it.
template <class Result>
class SdkTask {
public:
    SdkTask() : state(std::make_shared<State>()) {}

    /// Works the result out on the worker's thread.
    static SdkTask Run(std::function<Result()> work) {
        SdkTask task;
        task.state->isWorkedOutHere = true;
        SdkWorker::Run([task, work = std::move(work)] { task.Complete(work()); });
        return task;
    }

    void Complete(Result result) const {
        const std::lock_guard lock(state->guard);
        if (state->result) return;
        state->result = std::move(result);
        state->completed.notify_all();
    }
    bool IsCompleted() const {
        if (Clock::frameCount() == state->askedInFrame) return false;
        std::unique_lock lock(state->guard);
        // A run that has to repeat exactly waits for its own work, as it does for scenes.
        if (state->isWorkedOutHere && world().waitForLoads)
            state->completed.wait(lock, [&] { return state->result.has_value(); });
        return state->result.has_value();
    }
    /// Waits at most so long; for leaving the game.
    bool Wait(std::chrono::steady_clock::time_point until) const {
        std::unique_lock lock(state->guard);
        return state->completed.wait_until(lock, until, [&] { return state->result.has_value(); });
    }
    /// Only after completion. The result doesn't change any more.
    const Result& GetResult() const { return *state->result; }

private:
    struct State {
        std::mutex guard;
        std::condition_variable completed;
        std::optional<Result> result;
        int askedInFrame = Clock::frameCount();
        bool isWorkedOutHere = false;
    };
    std::shared_ptr<State> state;
};

/// A routine waits for it with `co_await completed(task)`. The task has to outlive the wait.
template <class Result>
auto completed(const SdkTask<Result>& task) {
    return until([&task] { return task.IsCompleted(); });
}

}  // namespace Halvane
