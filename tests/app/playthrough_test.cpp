/*
 * Plays short scripts through a playthrough and checks whether they held and what was logged when
 * they didn't. A helper writes the script to a temporary folder, builds a playthrough from it and
 * steps it until it is finished. The scripts reach the rest of the program through the log,
 * through tasks registered by name, and through fields and operations of components in the scene.
 * A TestWorld is made first, as it holds the objects and the log that the checks read.
 */
#include "engine/app/playthrough.h"

#include <gtest/gtest.h>

#include "engine/data/data_folder.h"
#include "engine/physics/collider.h"
#include "engine/scene/inspect.h"
#include "tests/support/test_world.h"

namespace {

/// Lets a playthrough run for a while, saying something each frame, and answers whether it held.
bool holds(const std::string& text, const std::function<void(int frame)>& happens = {}) {
    const TemporaryFolder folder;
    data::write(folder.path / "play.txt", text);
    Playthrough playthrough((folder.path / "play.txt").string());
    // At 0.1 seconds a step, 500 steps allow 50 seconds, which ends a script that would wait for
    // ever. The callback runs before the step, so what it logs in a frame can already be matched
    // in that frame.
    for (int i = 0; i < 500 && !playthrough.isFinished(); ++i) {
        if (happens) happens(i);
        playthrough.advance(0.1f);
    }
    return playthrough.hasHeld();
}

TEST(Playthrough, HoldsOrSaysWhichLineDidNot) {
    TestWorld world;
    const auto talk = [](int frame) { logInfo("frame ", frame, "."); };
    EXPECT_TRUE(holds("wait log \"frame 3.\"\nwait 1 # a second\nexpect no log nonsense\n", talk));
    // A line that was waited for doesn't count twice.
    EXPECT_FALSE(holds("wait log \"frame 3.\"\nwait log \"frame 3.\"\n", talk));
    EXPECT_FALSE(holds("expect log never\n"));
    EXPECT_FALSE(holds("dance\n"));
    EXPECT_FALSE(holds("wait scene\n"));
    EXPECT_FALSE(holds("expect no weather fine\n"));
    const auto fail = [](int frame) {
        if (frame == 1) logError("oh no");
    };
    EXPECT_FALSE(holds("wait 1\n", fail));
    EXPECT_TRUE(holds("allow error \"oh no\"\nwait 1\n", fail));
    EXPECT_TRUE(world.log.has("line 1: dance - is not a command"));
}

class Lever : public Component {
public:
    int pulls = 0;
    void Pull() { ++pulls; }
};
COMPONENT(Lever, Component, FIELDS(pulls) CALLS(Pull))

Routine rest(Playthrough::Words words) {
    // A word that isn't a number makes std::stoi throw inside the routine, which is how "rest
    // badly" fails below. The words are held by value, so they outlive the caller's list while the
    // routine is suspended.
    for (int left = std::stoi(words.at(0)); left > 0; --left) co_await nextFrame();
}

TEST(Playthrough, WaitsForTasksAndSaysWhichFailed) {
    TestWorld world;
    Playthrough::addTask("rest", rest);
    const auto frame = [&](int number) {
        logInfo("frame ", number, ".");
        world.frames(1);
    };
    // The task begins in the step of frame 0 and is resumed in frames 1, 2 and 3, so the next line
    // is read before frame 4 is logged.
    EXPECT_TRUE(holds("rest 3\nexpect log \"frame 3.\"\nexpect no log \"frame 4.\"\n", frame));
    EXPECT_FALSE(holds("wait 1\nrest badly\n", frame));
    EXPECT_TRUE(world.log.has("line 2: rest badly - an error was logged"));
}

TEST(Playthrough, TriesAgainUntilItHolds) {
    TestWorld world;
    SceneObject& lever = createObject("Lever");
    lever.add<Lever>();
    // The first block pulls three times; the second finds 3 already reached and skips its pull, or
    // the last line would see more than 3.
    EXPECT_TRUE(
        holds("until value Lever Lever.pulls 3\ncall Lever Pull\nagain\n"
              "until value Lever Lever.pulls 3\ncall Lever Pull\nagain\n"
              "expect value Lever Lever.pulls 3\n"));
    EXPECT_FALSE(holds("until value Lever Lever.pulls 2\nwait 0\nagain\n"));
    EXPECT_FALSE(holds("until value Lever Lever.pulls 4\ncall Lever Pull\n"));
}

TEST(Playthrough, TriesAgainWhatWasInVain) {
    TestWorld world;
    createObject("Lever").add<Lever>();
    Playthrough::addTask("reach", [](Playthrough::Words) -> Routine {
        co_await nextFrame();
        if (inspect::value(inspect::find("Lever"), "Lever.pulls") != "2")
            throw Playthrough::InVain("too far away");
    });
    const auto frame = [&](int) { world.frames(1); };
    // The first reach sees 1 pull and is in vain, so the outer block starts over; the second pull
    // makes 2 and reach succeeds. The inner block then holds at once, and the last pull makes 3.
    EXPECT_TRUE(
        holds("until value Lever Lever.pulls 3\n"
              "call Lever Pull\nreach\n"
              "until value Lever Lever.pulls 2\nagain\n"
              "call Lever Pull\nagain\n",
              frame));
    // The lever still stands at 3 pulls, and without a block around it a vain try is a failure.
    EXPECT_FALSE(holds("reach\n", frame));
    EXPECT_TRUE(world.log.has("line 1: reach - too far away"));
}

TEST(Playthrough, ThatIsCutShortOrMissingDidNotHold) {
    TestWorld world;
    const TemporaryFolder folder;
    data::write(folder.path / "play.txt", "wait 10\n");
    Playthrough cutShort((folder.path / "play.txt").string());
    cutShort.advance(1);
    cutShort.end();
    EXPECT_FALSE(cutShort.hasHeld());
    EXPECT_TRUE(world.log.has("line 1: wait 10 - the game ended before"));
    const Playthrough missing((folder.path / "none.txt").string());
    EXPECT_TRUE(missing.isFinished() && !missing.hasHeld());
    EXPECT_TRUE(world.log.has("none.txt: can't be read"));
}

TEST(Playthrough, ReadsFieldsAsTheConsolePrintsThem) {
    TestWorld world;
    world.make<BoxCollider>("Area", [](BoxCollider& box) { box.isTrigger = true; });
    EXPECT_TRUE(
        holds("expect value Area Collider.isTrigger True\n"
              "expect no value Area BoxCollider.friction 7"));
    EXPECT_FALSE(holds("expect value Nobody Collider.isTrigger True"));
}

TEST(Playthrough, CallsOperationsByName) {
    TestWorld world;
    SceneObject& gate = createObject("Gate");
    createObject("Lever", &gate).add<Lever>();
    EXPECT_TRUE(holds("call Gate/Lever Pull\nexpect value Gate/Lever Lever.pulls 1"));
    EXPECT_FALSE(holds("call Gate/Lever Push"));
    EXPECT_FALSE(holds("call Wall Pull"));
}

}  // namespace
