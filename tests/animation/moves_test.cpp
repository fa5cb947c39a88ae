/*
 * Checks moves, which are coroutines that wait for steps, times, other moves or events of clips.
 * The Dancer writes a diary from inside its moves, and its step handler is what resumes them. The
 * tests begin a move, let the world take steps of 0.02 seconds and compare the diary, so they see
 * both what happened and in which step.
 */
#include "engine/animation/moves.h"

#include "tests/animation/animation_world.h"

namespace {

/// Says what it does.
class Dancer : public Component {
public:
    std::string diary;

    Move turnAround() {
        diary += "turn ";
        // Two steps of 0.02 seconds.
        co_await wait(0.04f);
        diary += "turned ";
    }
    Move dance() {
        diary += "dance ";
        co_await nextStep;
        co_await turnAround();
        diary += "bow ";
    }
    Move leap() {
        // Writes when the coroutine's locals are destroyed, which shows that they are cleaned up
        // both at the end of the move and when it is dropped while waiting.
        struct Landing {
            std::string& diary;
            ~Landing() { diary += "landed "; }
        } landing{diary};
        diary += "leap ";
        co_await clip("Impact");
        diary += "impact ";
        co_await nextStep;
    }
    Move spin() {
        // The function is called in each step of the wait, not just when the event comes.
        co_await clip("Impact", [&] { diary += "spin "; });
        diary += "still ";
        co_await nextStep;
        diary += "bow ";
    }
    Move stumble() {
        co_await nextStep;
        throw std::runtime_error("oh no");
    }
    Move leave() {
        // Destroys the object that owns this very move while the move is still running.
        object().destroyNow();
        co_await nextStep;
    }
    Move bowAndLeap() {
        // The new move does not cut into this one: "bow" is written first, then "leap".
        moves.begin(leap());
        diary += "bow ";
        co_return;
    }
    std::string take() { return std::exchange(diary, {}); }

    // Without this, a move would get no further than its first wait.
    void onStep() override { moves.step(); }

    bool isDancing = false;  // when a clip is cut off
    // The function is called when the clip that a move waits for is cut off, and may begin another
    // move in its place. Declared after the diary, so it is destroyed first: a leap that still
    // waits writes "landed" on its way out.
    Moves moves{*this, [this] {
                    if (isDancing) moves.begin(dance());
                }};
};
COMPONENT(Dancer, Component, HEARS(Impact))

struct Dance : testing::Test {
    AnimationWorld world;
    Dancer& dancer = world.make<Dancer>("Dancer");
};

TEST_F(Dance, WaitsForStepsTimesAndOtherMoves) {
    dancer.moves.begin(dancer.dance());
    // begin() runs the move up to its first wait at once, before any step.
    EXPECT_EQ(dancer.take(), "dance ");
    std::string steps;
    for (int step = 1; step < 5; ++step) {
        world.steps(1);
        steps += text::join(step, ": ", dancer.take());
    }
    // Step 1 enters the inner move, step 2 falls within its 0.04 seconds, and step 3 ends it and
    // resumes the outer one in the same step.
    EXPECT_EQ(steps, "1: turn 2: 3: turned bow 4: ");
}

TEST_F(Dance, AnotherOneTakesItsPlace) {
    dancer.moves.begin(dancer.leap());
    dancer.moves.begin(dancer.dance());
    // The old move is cleaned up before the new one writes its first word.
    EXPECT_EQ(dancer.take(), "leap landed dance ");
    dancer.moves.stop();
    world.steps(3);
    EXPECT_EQ(dancer.take(), "");
    dancer.moves.begin(dancer.bowAndLeap());
    EXPECT_EQ(dancer.take(), "bow leap ");
}

TEST_F(Dance, GoesOnWhenAClipTellsIt) {
    Animator& animator = world.animator(R"({
        "clips": {"leap": {"length": 1, "events": [[0.1, "Impact"], [0.5, "Impact"]]}},
        "layers": [{"start": "Leap", "states": {"Leap": {"clip": "leap"}}}]})");
    auto& leaper = animator.object().add<Dancer>();
    leaper.moves.begin(leaper.leap());
    // Four steps are 0.08 seconds, short of the event at 0.1; the next two reach it.
    world.steps(4);
    EXPECT_EQ(leaper.take(), "leap ");
    world.steps(2);
    EXPECT_EQ(leaper.take(), "impact ");
    world.steps(1);
    EXPECT_EQ(leaper.take(), "landed ");
    leaper.moves.begin(leaper.spin());
    world.steps(3);
    EXPECT_EQ(leaper.take(), "spin spin spin ");
    // From 0.2 to 0.8 seconds, past the second event at 0.5. How often he spins is left open; what
    // follows the last spin is not.
    world.steps(30);
    const std::string rest = leaper.take();
    EXPECT_EQ(rest.substr(rest.rfind("spin")), "spin still bow ");
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
}

TEST_F(Dance, EndsWhereItWaitsWhenItsClipIsCutOff) {
    Animator& animator = world.animator(R"({
        "parameters": {"leap": "trigger", "stop": "trigger"},
        "clips": {"leap": {"length": 1, "events": [[0.5, "Impact"]]}},
        "layers": [{"start": "Rest", "states": {"Rest": {}, "Leap": {"clip": "leap"}},
            "fromAnyState": [{"to": "Leap", "when": "leap"}, {"to": "Rest", "when": "stop"}]}]})");
    auto& leaper = animator.object().add<Dancer>();
    // Begins to wait, starts the clip two steps later, then cuts it off after the given number of
    // steps.
    const auto leapUntilStopped = [&](int steps) {
        leaper.moves.begin(leaper.leap());
        world.steps(2);  // before his clip begins
        animator.setTrigger("leap");
        world.steps(steps);
        animator.setTrigger("stop");
        world.steps(5);
        return leaper.take();
    };
    leaper.isDancing = true;
    // Cut off after about 0.2 seconds, before the event at 0.5, so the dance takes over; after 40
    // steps the event has already come and there is no wait to cut off.
    EXPECT_EQ(leapUntilStopped(10), "leap landed dance turn turned bow ");
    EXPECT_EQ(leapUntilStopped(40), "leap impact landed ") << "it had called";
    leaper.isDancing = false;
    EXPECT_EQ(leapUntilStopped(10), "leap impact landed ") << "nothing else to do: it goes on";
}

TEST_F(Dance, NeverWaitsInVainForAClip) {
    dancer.moves.begin(dancer.leap());
    // 9.98 seconds without a word; two steps later ten seconds are over, and the move goes on as
    // if the event had come. This dancer has no animator that could call it.
    world.steps(499);
    EXPECT_EQ(dancer.take(), "leap ");
    world.steps(2);
    EXPECT_EQ(dancer.take(), "impact landed ");
    EXPECT_EQ(
        world.log.errors(),
        std::vector<std::string>{R"(Dancer (Dancer): no clip calls "Impact")"});
}

TEST_F(Dance, AFailureIsALineInTheLog) {
    dancer.moves.begin(dancer.stumble());
    world.steps(3);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{"Dancer (Dancer): oh no"});
    // The failed move is gone, but its runner still takes new ones.
    dancer.moves.begin(dancer.dance());
    EXPECT_EQ(dancer.take(), "dance ");
}

TEST_F(Dance, MayEndTheDancerAtOnce) {
    // Taken beforehand, because the plain reference must not be used once the object is destroyed;
    // this one then turns false.
    const Ref<Dancer> still = &dancer;
    dancer.moves.begin(dancer.leave());
    EXPECT_FALSE(still);
}

}  // namespace
