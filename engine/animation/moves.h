#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/for_each.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"

// What somebody does, written as one story that goes on once a step:
//
//     Move Samurai::slam() {
//         raiseSwords();
//         co_await wait(0.4f);
//         while (!seesPlayer()) co_await nextStep;
//         trigger("slam");
//         co_await clip("Impact");  // the moment at which the clip calls it
//         co_await stepBack();      // another move, to its end
//     }
//
// It ends where it waits when another one begins. Parameters are values, as those of a routine.
//
// A wait is a line of its own: g++ 12 crashes in `if (co_await …)` and in `co_await (a ? x() : y())`.
// A test finds both.

/// What a move waits for.
struct Awaited {
    std::coroutine_handle<> waiting;
    std::string_view call;  // of a clip; none: the next step
    float patience = 0;     // seconds
    bool isComing = false;  // the clip plays and hasn't made the call yet
    void (*meanwhile)(void* what) = nullptr;
    void* what = nullptr;
};

class [[nodiscard]] Move {
public:
    struct promise_type {
        Awaited* awaited = nullptr;  // of the Moves that run it
        std::coroutine_handle<> caller;
        std::exception_ptr failure;

        Move get_return_object() { return Move(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct Return {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(Handle ended) noexcept {
                    const std::coroutine_handle<> caller = ended.promise().caller;
                    return caller ? caller : std::noop_coroutine();
                }
                void await_resume() noexcept {}
            };
            return Return{};
        }
        void unhandled_exception() { failure = std::current_exception(); }
        void return_void() {}
    };
    using Handle = std::coroutine_handle<promise_type>;

    Move() = default;
    Move(Move&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Move& operator=(Move&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Move() {
        if (handle) handle.destroy();
    }

    // One move within another.
    bool await_ready() const { return !handle; }
    std::coroutine_handle<> await_suspend(Handle caller) {
        handle.promise().caller = caller;
        handle.promise().awaited = caller.promise().awaited;
        return handle;
    }
    void await_resume() {
        if (handle && handle.promise().failure) std::rethrow_exception(handle.promise().failure);
    }

private:
    friend class Moves;
    explicit Move(Handle handle) : handle(handle) {}
    Handle handle;
};

template <class Object, class... Parameters>
struct std::coroutine_traits<Move, Object, Parameters...>
    : std::coroutine_traits<Routine, Object, Parameters...> {
    using promise_type = Move::promise_type;
};

struct NextStep {
    bool await_ready() const { return false; }
    void await_suspend(Move::Handle move) const { *move.promise().awaited = {move}; }
    void await_resume() const {}
};
inline constexpr NextStep nextStep;

/// As many steps as fill this time; none at 0.
Move wait(float seconds);

/// Until a clip makes this call, which the component lists in HEARS; the move goes on at that very
/// moment. `meanwhile` is done in each step before:
///
///     co_await clip("Impact", [&] { turnToPlayer(); });
///
/// If its clip is cut off before, the move ends there, and its Moves know what comes instead. So it does
/// if no clip calls within 10 seconds, after a line in the log.
template <class Meanwhile>
auto clip(std::string_view call, Meanwhile meanwhile) {
    static_assert(std::is_trivially_destructible_v<Meanwhile>,
                  "capture by reference: some compilers destroy what a wait holds twice");
    struct Wait {
        std::string_view call;
        Meanwhile meanwhile;
        bool await_ready() const { return false; }
        void await_suspend(Move::Handle move) {
            constexpr float longest = 10;
            const auto once = [](void* what) { (*static_cast<Meanwhile*>(what))(); };
            *move.promise().awaited = {.waiting = move,
                                       .call = call,
                                       .patience = longest,
                                       .meanwhile = once,
                                       .what = &meanwhile};
        }
        void await_resume() const {}
    };
    return Wait{call, meanwhile};
}
inline auto clip(std::string_view call) {
    return clip(call, [] {});
}

/// Runs the moves of one component, one at a time. For HEARS it is a public member `moves`:
///
///     COMPONENT(Samurai, AI_Brain, FIELDS(leftSword) CALLS(Stagger) HEARS(Impact))
///     Moves moves{*this};
///     void Samurai::onStep() { moves.step(); }
class Moves {
public:
    /// When the clip that a move waits for is cut off, `instead` begins another one, as SetState does.
    /// Whoever is dead refuses that: then the move goes on.
    explicit Moves(const Component& owner, std::function<void()> instead = {})
        : owner(owner), instead(std::move(instead)) {}

    /// Ends the present one and runs this one to its first wait. If it is the present one that asks,
    /// it goes on to its own next wait or end before.
    void begin(Move move);
    void stop() { begin({}); }
    /// Whether it is the move itself that is asking.
    bool isRunning() const { return state->isRunning; }

    void step();
    void hear(std::string_view call);

private:
    struct State {
        Move now, next;
        Awaited awaited;
        bool isRunning = false, isReplaced = false;
    };
    // Who asks may end the component at once: the move is alive until it waits.
    static void run(std::shared_ptr<State> state);
    static void doMeanwhile(std::shared_ptr<State> state);
    bool isCutOff();
    static void replace(std::shared_ptr<State> state, std::function<void()> instead);

    const Component& owner;
    std::function<void()> instead;
    std::shared_ptr<State> state = std::make_shared<State>();
};

#define HEARS_ENTRY(name)                                                                         \
    Call {                                                                                        \
#name,                                                                                    \
            [](Component & on, const CallArgument&) { static_cast<Self&>(on).moves.hear(#name); } \
    }

/// The calls of clips that a component's moves wait for. Stands behind CALLS.
#define HEARS(...)                                                           \
    {                                                                        \
        static std::vector<Call> list(type.calls.begin(), type.calls.end()); \
        list.insert(list.end(), {EACH(HEARS_ENTRY, __VA_ARGS__)});           \
        type.calls = list;                                                   \
    }
