#pragma once
#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

#include "engine/core/ref.h"

// A long flow written as one story:
//
//     Routine Door::open() {
//         startAnimation();
//         co_await until([&] { return animationDone; });
//         co_await nextFrame();
//         co_await otherRoutine();      // runs it to its end
//     }
//     startRoutine(open());
//
// Parameters are values: what a reference means may be gone when the routine goes on. One that
// throws ends, with a line in the log.

/// What one running routine waits for.
struct RoutineState {
    std::coroutine_handle<> innermost;
    bool (*ready)(void* condition) = nullptr;  // none: ready in the next frame
    void* condition = nullptr;
    std::exception_ptr failure;
    Ref<Tracked> owner;
    int lastFrame = 0;  // in which it ran; it goes on in a later one
    bool finished = false;
    bool stopAsked = false;

    bool hasEnded() const { return finished || stopAsked || !owner; }
};

class [[nodiscard]] Routine {
public:
    struct promise_type {
        RoutineState* state = nullptr;
        std::coroutine_handle<> caller;
        std::exception_ptr failure;

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Return {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(Handle ended) noexcept {
                    promise_type& promise = ended.promise();
                    if (promise.caller) return promise.caller;
                    promise.state->finished = true;
                    promise.state->failure = promise.failure;
                    return std::noop_coroutine();
                }
                void await_resume() noexcept {}
            };
            return Return{};
        }
        void unhandled_exception() { failure = std::current_exception(); }
        void return_void() {}
    };
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    // Waiting for another routine.
    bool await_ready() const { return !handle; }
    std::coroutine_handle<> await_suspend(Handle caller) {
        handle.promise().caller = caller;
        handle.promise().state = caller.promise().state;
        return handle;
    }
    void await_resume() {
        if (handle && handle.promise().failure) std::rethrow_exception(handle.promise().failure);
    }

private:
    friend class Routines;
    explicit Routine(Handle handle) : handle(handle) {}
    Handle handle;
};

/// The compiler asks here about every routine. The first parameter is the object that it belongs to.
template <class Object, class... Parameters>
struct std::coroutine_traits<Routine, Object, Parameters...> {
    template <class P>
    static constexpr bool bindsTemporaries = std::is_reference_v<P> &&
                                             (std::is_rvalue_reference_v<P> ||
                                              std::is_const_v<std::remove_reference_t<P>>);
    static_assert(!(bindsTemporaries<Parameters> || ...),
                  "a routine outlives its call: let it take this parameter by value");
    using promise_type = Routine::promise_type;
};

/// Answers whether a routine has ended; keeps nothing alive. An empty handle counts as finished.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool isFinished() const { return !state || state->hasEnded(); }
    /// Ends it at its present wait.
    void stop();

private:
    friend class Routines;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state(std::move(state)) {}
    std::shared_ptr<RoutineState> state;
};

inline auto nextFrame() {
    struct Wait {
        bool await_ready() { return false; }
        void await_suspend(Routine::Handle waiting) {
            RoutineState& state = *waiting.promise().state;
            state.innermost = waiting;
            state.ready = nullptr;
        }
        void await_resume() {}
    };
    return Wait{};
}

/// Tested at once, then once a frame. Capture by reference: the routine's locals live as long as
/// the wait.
template <class Condition>
auto until(Condition condition) {
    static_assert(std::is_trivially_destructible_v<Condition>,
                  "capture by reference: some compilers destroy copies in a condition twice");
    struct Wait {
        Condition condition;
        bool await_ready() { return condition(); }
        void await_suspend(Routine::Handle waiting) {
            RoutineState& state = *waiting.promise().state;
            state.innermost = waiting;
            state.condition = &condition;
            state.ready = [](void* c) -> bool { return (*static_cast<Condition*>(c))(); };
        }
        void await_resume() {}
    };
    return Wait{std::move(condition)};
}

/// All running routines.
class Routines {
public:
    /// Runs to the first wait inside this call. The routine ends with its owner.
    static RoutineHandle start(Tracked& owner, Routine routine);
    /// Once a frame, in the order in which the routines were started.
    static void resumeAll();
    static void stopAll();
};
