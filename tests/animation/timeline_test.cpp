/*
 * Checks timelines: how their time runs, pauses, jumps and ends, when their signals are sent, and
 * what their tracks do to objects. A Stage writes the tracks of a test into a file and makes a
 * Timeline that plays it, with a Listener on the same object to collect the signals. The tests
 * move time on by steps of 0.02 seconds or by frames of a chosen length, then compare the signals,
 * the objects and the log.
 */
#include "engine/animation/timeline.h"

#include "tests/animation/animation_world.h"

namespace {

using Lines = std::vector<std::string>;

class Stage : public AnimationWorld {
public:
    /// A timeline of two seconds on an object that listens.
    Timeline& timeline(std::string_view tracks, TimelineEnd atEnd = TimelineEnd::stop) {
        write("timelines/scene.json", text::join("{\"duration\": 2, \"tracks\": [", tracks, "]}"));
        return make<Timeline>("Stage", [&](Timeline& t) {
            t.data = "scene";
            t.atEnd = atEnd;
            listener = &t.object().add<Listener>();
        });
    }
    Listener* listener = nullptr;
};

// The numbers give the order in time across both tracks, while the first track lists its later
// signal first: the order in the file must not matter.
constexpr const char* signals = R"(
    {"name": "Late", "kind": "signals", "signals": [[1.5, "Step", 3], [0.5, "Step", 1]]},
    {"name": "Early", "kind": "signals", "signals": [[0, "Step", 0], [1, "Step", 2]]})";

TEST(Timeline, PlaysPausesAndStops) {
    Stage stage;
    Timeline& timeline = stage.timeline(signals);
    EXPECT_EQ(timeline.duration(), 2);
    timeline.play();
    EXPECT_TRUE(timeline.isPlaying());
    // play() itself sends nothing, not even the signal at 0; that one comes with the first step.
    EXPECT_EQ(stage.listener->take(), "");
    stage.steps(30);
    EXPECT_EQ(stage.listener->take(), "Step0 Step1 ");
    timeline.pause();
    stage.steps(10);
    EXPECT_FALSE(timeline.isPlaying());
    // 30 steps of 0.02 seconds; the ten steps of the pause add nothing.
    EXPECT_NEAR(timeline.time(), 0.6f, 0.001f);

    timeline.play();
    // A jump forward sends what it passes, here the signals at 1 and 1.5, before setTime returns.
    timeline.setTime(1.7f);
    EXPECT_EQ(stage.listener->take(), "Step2 Step3 ");
    // A jump back sends nothing, but what lies ahead is due again: two frames lead from 1.2 to
    // 1.8, past 1.5 a second time.
    timeline.setTime(1.2f);
    stage.frames(2, 0.3);
    EXPECT_EQ(stage.listener->take(), "Step3 ");
    // 2.1 would be past the end, so the timeline stops and goes back to 0.
    stage.frames(1, 0.3);
    EXPECT_FALSE(timeline.isPlaying());
    EXPECT_EQ(timeline.time(), 0);

    // Skipping to the end ends it in the next frame.
    timeline.play();
    stage.steps(1);
    timeline.setTime(timeline.duration());
    EXPECT_TRUE(timeline.isPlaying());
    stage.steps(1);
    EXPECT_EQ(timeline.time(), 0);
    EXPECT_EQ(stage.listener->take(), "Step0 Step1 Step2 Step3 ");
}

TEST(Timeline, LoopsOrHoldsItsEnd) {
    Stage stage;
    Timeline& loop = stage.timeline(signals, TimelineEnd::loop);
    loop.play();
    // 4.5 seconds are two whole rounds and a quarter, so the third round has just reached the
    // signal at 0.5. Quarters add up without rounding, so the time can be compared exactly.
    stage.frames(18, 0.25);
    EXPECT_EQ(stage.listener->take(),
              "Step0 Step1 Step2 Step3 Step0 Step1 Step2 Step3 Step0 Step1 ");
    EXPECT_EQ(loop.time(), 0.5f);
    // Switching the object off ends the playing too.
    loop.object().setOn(false);
    EXPECT_FALSE(loop.isPlaying());

    Timeline& hold = stage.timeline(signals, TimelineEnd::hold);
    hold.play();
    // Three seconds for a timeline of two: the time stays at the end, and it still counts as
    // playing.
    stage.frames(10, 0.3);
    EXPECT_TRUE(hold.isPlaying());
    EXPECT_EQ(hold.time(), 2);
}

/// Halts its timeline in the middle of a row of signals.
class Interrupter : public Component {
public:
    // Finds the timeline on its own object, so it has to be added there to receive the signals.
    void Stop() { object().get<Timeline>()->stop(); }
    void Pause() { object().get<Timeline>()->pause(); }
};
COMPONENT(Interrupter, Component, CALLS(Stop, Pause))

TEST(Timeline, SignalsWaitForTheEndOfAPause) {
    Stage stage;
    Timeline& timeline = stage.timeline(
        R"({"kind": "signals", "signals": [[0, "Step", 0], [0.1, "Pause"], [0.2, "Step", 1]]})");
    timeline.object().add<Interrupter>();
    timeline.play();
    // The first frame of 0.3 seconds covers all three signals at once. The pause at 0.1 must still
    // hold back the one at 0.2, which is sent as soon as playing goes on.
    stage.frames(2, 0.3);
    EXPECT_EQ(stage.listener->take(), "Step0 ");
    timeline.play();
    stage.frames(1, 0.01);
    EXPECT_EQ(stage.listener->take(), "Step1 ");
}

TEST(Timeline, SignalsMayStopItAndHandOverObjects) {
    Stage stage;
    Timeline& timeline = stage.timeline(R"({"kind": "signals", "signals": [
        [0.5, "Look", {"object": "Hero"}], [0.5, "Look", {"object": "Lamp"}],
        [0.5, "Stop"], [0.5, "Hit"]]})");
    timeline.object().add<Interrupter>();
    // The file says "Hero", but the binding puts another object in that place. "Lamp" has no
    // binding and is found by its name, though it is a child of another object.
    timeline.bindings = {{"Hero", &createObject("Somebody")}};
    createObject("Lamp", &createObject("Room"));
    timeline.play();
    // All four signals share the time 0.5 and are sent in the order of the file. After "Stop" the
    // row ends, so "Hit" is not heard, and the jump to 1 must not overwrite the time that stopping
    // set back to 0.
    timeline.setTime(1);
    EXPECT_EQ(stage.listener->take(), "Look:Somebody Look:Lamp ");
    EXPECT_EQ(timeline.time(), 0);
}

TEST(Timeline, ShowsWhatItsTracksTell) {
    Stage stage;
    // The clip bends the spine by 60 degrees in one second, so the angle tells how far it has
    // played.
    Animator& hero = stage.animator(R"({"clips": {"bow": {"poses": [[0, {"Spine": [0, 0, 0]}],
        [1, {"Spine": [60, 0, 0]}]]}}, "layers": [{}]})",
                                    "Hero");
    SceneObject& spine = createObject("Spine", &hero.object());
    SceneObject &lamp = createObject("Lamp"), &gate = createObject("Gate");
    SceneObject &camera = createObject("Camera"), &wide = createObject("Wide");
    SceneObject& close = createObject("Close");
    wide.setPosition({0, 10, 0});
    close.setPosition({0, 0, 10});
    Timeline& timeline = stage.timeline(R"(
        {"name": "Bow", "kind": "animation", "object": "Hero", "clips": [
            {"at": 0.5, "clip": "bow", "length": 1, "blend": 0}]},
        {"name": "Light", "kind": "onOff", "object": "Lamp", "spans": [[0.5, 1.5]]},
        {"name": "Gate", "kind": "fields", "object": "Gate", "fields": {"position": [[0, [0, 0, 0]], [2, [0, 4, 0]]]}},
        {"name": "Shots", "kind": "camera", "object": "Camera", "shots": [
            {"at": 0, "camera": "Wide"}, {"at": 1, "camera": "Close", "blend": 1}]})");
    timeline.setTime(0.25f);
    // Shows the moment without playing. At 0.25 of 2 seconds the gate has risen an eighth of its 4
    // units, and the lamp's span has not begun.
    timeline.evaluate();
    EXPECT_FALSE(lamp.isOn());
    EXPECT_LT(distance(gate.position(), {0, 0.5f, 0}), 0.001f);
    EXPECT_EQ(camera.position(), Vec3(0, 10, 0));

    timeline.play();
    // One second on, at 1.25: the lamp is within its span, the camera is a quarter of the way from
    // "Wide" to "Close", and the clip that began at 0.5 has played for 0.75 seconds, which is 45
    // of 60 degrees.
    stage.steps(50);
    EXPECT_TRUE(lamp.isOn());
    EXPECT_LT(distance(camera.position(), {0, 7.5f, 2.5f}), 0.001f);
    EXPECT_NEAR(toEuler(spine.localRotation()).x, 45, 1);
    timeline.pause();  // the pose stays
    stage.steps(10);
    EXPECT_NEAR(toEuler(spine.localRotation()).x, 45, 1);

    // Tracks can be muted and bound to something else at any time.
    ASSERT_EQ(timeline.tracks().size(), 4u);
    EXPECT_EQ(timeline.tracks()[1].name, "Light");
    EXPECT_EQ(timeline.tracks()[0].kind, TrackKind::animation);
    timeline.track("Bow")->muted = true;
    timeline.track("Gate")->object = &lamp;
    timeline.play();
    // Runs past the end at 2. The muted track lets go of the spine, and the gate's track now lifts
    // the lamp to its last key, while the lamp's own span ended at 1.5.
    stage.steps(50);
    EXPECT_NEAR(toEuler(spine.localRotation()).x, 0, 0.1);
    EXPECT_LT(distance(lamp.position(), {0, 4, 0}), 0.001f);
    EXPECT_FALSE(lamp.isOn());
    EXPECT_EQ(stage.log.errors(), Lines{});
}

class Blender : public ShotBlender {
public:
    std::string shown;
    // Keeps the last call as text. There is no object to come from while the first shot stands
    // alone, hence "none".
    void showShots(SceneObject* from, SceneObject& to, float share) override {
        shown = text::join(from ? from->name : "none", ' ', to.name, ' ', share);
    }
    void endShots() override { shown = "ended"; }
};
COMPONENT(Blender, ShotBlender)

TEST(Timeline, HandsItsShotsToTheCamerasBlender) {
    Stage stage;
    createObject("Wide");
    createObject("Close");
    Blender& blender = stage.make<Blender>("Rig");
    Timeline& timeline =
        stage.timeline(R"({"name": "Shots", "kind": "camera", "object": "", "shots": [
        {"at": 0, "camera": "Wide"}, {"at": 1, "camera": "Close", "blend": 0.5}]})");
    // The file leaves the object empty, so the track is bound to the rig in code before playing.
    timeline.track("Shots")->object = &blender.object();
    timeline.play();
    stage.frames(1, 0.25);
    EXPECT_EQ(blender.shown, "none Wide 1");
    // The frame after the jump leads to 1.25, which is half of the blend of 0.5 seconds that
    // begins at 1.
    timeline.setTime(1);
    stage.frames(1, 0.25);
    EXPECT_EQ(blender.shown, "Wide Close 0.5");
    // Muting the track must tell the blender that the shots are over, so that it does not hold on
    // to the last one.
    timeline.track("Shots")->muted = true;
    stage.frames(1, 0.25);
    EXPECT_EQ(blender.shown, "ended");
    EXPECT_EQ(stage.log.errors(), Lines{});
}

TEST(Timeline, SaysWhatIsWrong) {
    Stage stage;
    // Each track has mistakes, yet the sound parts must go on working: the last track still sends
    // its "Hit".
    Timeline& timeline = stage.timeline(R"(
        {"kind": "signal", "object": "Nobody"},
        {"kind": "fields", "fields": {"Lamp.size": [[0, 1]], "Gate/Listener.volume": [[0, 1]], "Gate/on": [[0, true]]}},
        {"kind": "signals", "signals": [["soon", "Hit"], [0.1, "Hti"], [0.2, "Hit"]]})",
                                        TimelineEnd::loop);
    timeline.play();
    // 2.3 seconds reach into the second round, so "Hit" is heard twice. The misspelt signal comes
    // round twice as well, but must be reported once.
    stage.steps(115);
    EXPECT_EQ(stage.listener->take(), "Hit Hit ");
    const std::string file = "timelines/scene.json: ", fields = file + "tracks[1].fields.";
    const std::string wanted =
        ": expected \"Component.field\" with a switch or numbers in it, or one of on, position, "
        "rotation and scale, found ";
    // The mistakes in the file itself come first, then those that show when its names are looked
    // up on the stage.
    EXPECT_EQ(
        stage.log.errors(),
        (Lines{
            file + R"(tracks[0].kind: expected one of "animation" "signals" "camera" "onOff" )"
                   R"("fields", found "signal")",
            file + R"(tracks[2].signals[0]: expected [time, "Operation"] or )"
                   R"([time, "Operation", argument], found ["soon","Hit"])",
            fields + "Lamp.size" + wanted + "\"Lamp.size\"",
            fields + "Gate/Listener.volume" + wanted + "\"Gate/Listener.volume\"",
            R"(Stage (Timeline): timelines/scene.json: Stage has no object "Nobody")",
            R"(Stage (Timeline): timelines/scene.json: Stage has no "Gate/on")",
            R"(Stage (Timeline): timelines/scene.json: Stage has nothing that takes the signal "Hti")"}));
}

}  // namespace
