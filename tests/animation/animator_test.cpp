/*
 * Tests the Animator by writing small JSON files, letting a simulated world run and comparing what
 * comes out: the current state, the text a Listener gathered, the pose of bones, or the error log.
 * Two data sets are shared: fighter for states, conditions and events, figure for poses, layers
 * and fields. Much of the arithmetic rests on the length of a step, 0.02 s, while frames take the
 * length that a test gives them.
 */
#include "engine/animation/animator.h"

#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "tests/animation/animation_world.h"
#include "tests/support/allocations.h"

// Events in the data files name operations, and these four are the ones a Listener answers to. A
// name that no component has registered is reported, as "Hti" is in the last test.
COMPONENT(Listener, Component, CALLS(Hit, Step, Look, Say))

namespace {

using Lines = std::vector<std::string>;

// Walk runs at the speed of pace, which is why that parameter gets a start value of 1. The "after"
// of Blow is a share of its clip: 0.8 of 0.5 s opens the way out at 0.4 s, before the event at
// 0.45 s.
constexpr const char* fighter = R"({
    "parameters": {"speed": "float", "stance": "int", "guard": "bool", "hit": "trigger",
                   "pace": ["float", 1]},
    "clips": {
        "idle": {"length": 1, "loop": true},
        "walk": {"length": 1, "loop": true, "events": [[0, "Step", 0], [0.5, "Step", 1]]},
        "blow": {"length": 0.5, "events": [[0.1, "Say", "wind"], [0.1, "Hit"], [0.45, "Say", "end"]]},
        "guard": {"length": 0.2}
    },
    "layers": [{
        "start": "Idle",
        "states": {
            "Idle": {"clip": "idle", "next": [
                {"to": "Walk", "when": "speed > 0.5 and not guard", "blend": 0.2}]},
            "Walk": {"clip": "walk", "speedBy": "pace", "next": [{"to": "Idle", "when": "speed <= 0.5"}]},
            "Blow": {"clip": "blow", "next": [{"to": "Idle", "after": 0.8}]},
            "Guard": {"clip": "guard", "next": [{"to": "Idle", "when": "not guard"}]}
        },
        "fromAnyState": [{"to": "Blow", "when": "hit"}, {"to": "Guard", "when": "guard and stance == 2"}]
    }]
})";

TEST(Animator, FollowsItsConditions) {
    AnimationWorld world;
    Animator& animator = world.animator(fighter);
    animator.object().add<Listener>();
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Idle");
    animator.setFloat("speed", 1);
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Walk");
    EXPECT_TRUE(animator.isInTransition());
    // The blend of 0.2 s lasts 10 steps, so 11 more are enough to end it.
    world.steps(11);
    EXPECT_FALSE(animator.isInTransition());
    animator.setBool("guard", true);
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Walk");  // the stance is missing
    animator.setInt("stance", 2);
    // Guard's clip is 0.2 s long and stateTime counts in lengths of the clip: 5 steps are 0.1 s,
    // which is 0.5. The condition for Guard holds all the while, so a restart in each step would
    // keep the time near 0.
    world.steps(5);
    EXPECT_EQ(animator.currentState(), "Guard");
    EXPECT_NEAR(animator.stateTime(), 0.5f, 0.01f);  // not started again by what is still true
    // speed is still 1, so Idle's own way to Walk is open as well. That Idle is seen here shows
    // that a step takes one transition, not a chain of them.
    animator.setBool("guard", false);
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Idle");
    EXPECT_EQ(world.log.errors(), Lines{});
}

TEST(Animator, ParametersForgiveMistakes) {
    AnimationWorld world;
    Animator& animator = world.animator(fighter);
    // The kinds are swapped on purpose: guard is a bool and hit a trigger, and each accepts the
    // other's setter.
    animator.setTrigger("guard");
    animator.setBool("hit", true);
    EXPECT_TRUE(animator.getBool("guard") && animator.getBool("hit"));
    animator.setBool("hit", false);  // clears the waiting trigger
    animator.clearTrigger("guard");
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Idle");

    std::string kinds;
    for (const AnimatorParameter& parameter : animator.parameters())
        kinds += text::join(parameter.name, int(parameter.kind), ' ');
    // The parameters come in the order of the file, each with the number of its kind: bool 0, int
    // 1, float 2, trigger 3.
    EXPECT_EQ(kinds, "speed2 stance1 guard0 hit3 pace2 ");

    world.log.forget();
    // Each mistake is made three times and must be logged once, so that a wrong name used in every
    // frame doesn't flood the log. stance does exist, but as an int, and so it is no float.
    for (int i = 0; i < 3; ++i) {
        animator.setFloat("mood", 1);
        animator.setFloat("stance", 1);
        animator.play("Dance");
    }
    EXPECT_EQ(world.log.errors(),
              (Lines{"Actor (Animator): animators/Actor.json has no float \"mood\"",
                     "Actor (Animator): animators/Actor.json has no float \"stance\"",
                     "Actor (Animator): animators/Actor.json has no state \"Dance\""}));
}

TEST(Animator, EventsComeInOrderAndOnce) {
    AnimationWorld world;
    Animator& animator = world.animator(fighter);
    Listener& listener = animator.object().add<Listener>();
    createObject("Below", &animator.object()).add<Listener>();  // hears nothing
    Listener& told = world.make<Listener>();
    // The object in tells hears the events in addition to the animator's own object, not in its
    // place.
    animator.tells = &told.object();
    animator.play("Blow");
    // One long frame passes both events at 0.1 s; they come in the order of the file.
    world.frames(1, 0.3);
    EXPECT_EQ(listener.take(), "wind Hit ");
    EXPECT_EQ(told.take(), "wind Hit ");
    // The way out opens before the last event; it comes all the same.
    world.frames(10, 0.1);
    EXPECT_EQ(listener.take(), "end ");
    EXPECT_EQ(animator.currentState(), "Idle");

    // A state that is left on a condition says no more.
    animator.play("Blow");
    world.frames(1, 0.05);
    animator.setTrigger("hit");
    // hit starts Blow afresh out of Blow. The run that was left stood at 0.05 s and would also
    // pass 0.1 s in these two frames, so hearing the pair twice would mean that it still spoke.
    world.frames(2, 0.05);
    EXPECT_EQ(listener.take(), "wind Hit ");

    // Loops: whatever the length of the frames, every step is heard once.
    animator.setFloat("speed", 1);
    for (const double seconds : {0.02, 0.3, 0.0101}) {
        // Starting at 0.25 keeps both ends of the run clear of the events at 0 and 0.5. Three
        // seconds lead to about 3.25 and pass 0.5, 1, 1.5, 2, 2.5 and 3, which gives three pairs.
        animator.playAt("Walk", 0.25f);
        // Rounded to whole frames: 150, 10 and 297. The last makes 2.9997 s, still well past the
        // event at 3.
        world.frames(int(std::lround(3 / seconds)), seconds);
        EXPECT_EQ(listener.take(), "Step1 Step0 Step1 Step0 Step1 Step0 ");
    }
    animator.setFloat("pace", -1);
    animator.playAt("Walk", 0.25f);
    // Backwards from 0.25 to -0.75: the event at 0 is passed first, then -0.5, which is the one at
    // 0.5 of the loop before.
    world.frames(10, 0.1);
    EXPECT_EQ(listener.take(), "Step0 Step1 ");

    // As far as another animator that has been walking for long: its steps aren't made up for.
    animator.setFloat("pace", 1);
    animator.playAt("Walk", 57.25f);
    world.frames(1, 0.3);
    EXPECT_EQ(listener.take(), "Step1 ");
    // stateTime keeps the whole loops: 57.25 + 0.3. Only 57.5 lies between, hence the single step.
    EXPECT_NEAR(animator.stateTime(), 57.55f, 0.001f);
}

// A component sets the time of the state in each step, while the animator also advances by itself
// between the steps. An event must be heard when the set time really passes it, and not again each
// time the pose is pulled back.
TEST(Animator, APoseThatIsSetAgainAndAgainFiresOnlyWhatItPasses) {
    struct Climber : Component {
        float from = 0, perStep = 0;
        int steps = 0;
        void onStep() override {
            object().get<Animator>()->playAt("Walk", from + perStep * float(steps++));
        }
    };
    // COMPONENT stands at namespace scope, where a class local to this test can't be named, so it
    // is registered by hand; the static makes that happen once.
    static const bool known = types::registerClass<Climber, Component>("Climber", [](Type&) {});
    ASSERT_TRUE(known);
    struct Case {
        float from, perStep;
        const char* heard;
    };
    // Two seconds are 100 steps, so 0.004 per step moves the pose by about 0.4: from 0.3 to 0.7
    // past the event at 0.5, or from 0.8 to 1.2 past the one at 1. The first case stands at 0.49,
    // where the animator's own advance crosses 0.5 again and again, yet one step is heard.
    for (const Case& one : {Case{0.49f, 0, "Step1 "},
                            {0.3f, 0.004f, "Step1 "},
                            {0.7f, -0.004f, "Step1 "},
                            {0.8f, 0.004f, "Step0 "},
                            {0.2f, -0.004f, "Step0 "}})
        for (const int rate : {20, 60, 144}) {
            AnimationWorld world;
            Animator& animator = world.animator(fighter);
            Listener& listener = animator.object().add<Listener>();
            // Without this Walk would be left for Idle, whose condition is speed <= 0.5.
            animator.setFloat("speed", 1);
            Climber& climber = animator.object().add<Climber>();
            climber.from = one.from;
            climber.perStep = one.perStep;
            animator.playAt("Walk", one.from);
            world.frames(2 * rate, 1.0 / rate);
            EXPECT_EQ(listener.take(), one.heard) << one.from << " at " << rate;
        }
}

TEST(Animator, MovesABoneThatWasElsewhereBeforeTheFirstFrame) {
    AnimationWorld world;
    SceneObject& figure = createObject("Figure");
    SceneObject& hand = createObject("Hand", &figure);
    hand.setLocalPosition({1, 0, 0});
    world.write("animators/Figure.json",
                R"({"clips": {"wave": {"loop": true, "poses": [[0, {"Hand": [0, 0, 40]}],
                                                               [1, {"Hand": [0, 0, 40]}]]}},
                    "layers": [{"start": "Wave", "states": {"Wave": {"clip": "wave"}}}]})");
    figure.add<Animator>([](Animator& animator) { animator.data = "Figure"; });
    // The order matters: the animator is added while the hand hangs below the figure, and the hand
    // leaves before the first step.
    hand.setParent(nullptr);
    world.steps(2);
    // Both ends of the clip hold 40 degrees, so any turn would show that the animator reached a
    // bone that isn't below it.
    EXPECT_EQ(hand.localRotation(), noTurn);
    hand.setParent(&figure);
    hand.setLocalPosition({1.2f, 0, 0});  // put back a little beside its place
    world.steps(2);
    EXPECT_NEAR(toEuler(hand.localRotation()).z, 40, 0.1);
    // The clip only turns the hand, yet its place is written too: back to the one from the start,
    // not the 1.2 at which it was attached.
    EXPECT_EQ(hand.localPosition(), Vec3(1, 0, 0));
}

TEST(Animator, ShowsAnotherFileAtOnce) {
    AnimationWorld world;
    Animator& animator = world.animator(fighter);
    animator.object().add<Listener>();
    world.steps(1);
    // Setting the name is enough; the next step drops the state of the old file without a restart
    // of the component.
    animator.data = "figure";
    world.steps(1);
    EXPECT_NE(animator.currentState(), "Idle");
}

TEST(Animator, AStateAnswersInItsOwnWayFirst) {
    AnimationWorld world;
    Animator& animator = world.animator(R"({"parameters": {"hit": "trigger"}, "layers": [{
        "states": {"Idle": {}, "Guard": {"next": [{"to": "Riposte", "when": "hit"}]}, "Riposte": {}, "Hurt": {}},
        "fromAnyState": [{"to": "Hurt", "when": "hit"}]}]})");
    // Idle has no way of its own for hit, so the one from any state leads to Hurt. Guard has one,
    // and it goes before the common one although both conditions hold.
    for (const auto& [from, to] : {std::pair("Idle", "Hurt"), std::pair("Guard", "Riposte")}) {
        animator.play(from);
        animator.setTrigger("hit");
        world.steps(1);
        EXPECT_EQ(animator.currentState(), to);
    }
}

TEST(Animator, PlaysAtATimeFreezesAndStartsAnew) {
    AnimationWorld world;
    Animator& animator = world.animator(fighter);
    animator.object().add<Listener>();
    // At speed 0 the transitions rest as well as the time: hit is already waiting but doesn't lead
    // to Blow in these 3 steps. It isn't lost either, and takes effect in the first step at speed
    // 1.
    animator.speed = 0;
    animator.setTrigger("hit");
    // Keeps Guard's own way out, "not guard", closed, so that hit alone decides what comes next.
    animator.setBool("guard", true);
    animator.playAt("Guard", 0.5f);
    world.steps(3);
    EXPECT_EQ(animator.currentState(), "Guard");
    EXPECT_EQ(animator.stateTime(), 0.5f);
    animator.speed = 1;
    world.steps(1);
    EXPECT_EQ(animator.currentState(), "Blow");

    // Kept are the state and the parameters. Without it, switching off and on goes back to the
    // start state and to a stance of 0, at once and without a step. The first half switches the
    // component, the second the whole object.
    animator.keepStateWhenOff = true;
    animator.setInt("stance", 3);
    animator.setEnabled(false);
    animator.setEnabled(true);
    EXPECT_EQ(animator.currentState(), "Blow");
    EXPECT_EQ(animator.getInt("stance"), 3);
    animator.keepStateWhenOff = false;
    animator.object().setOn(false);
    animator.object().setOn(true);
    EXPECT_EQ(animator.currentState(), "Idle");
    EXPECT_EQ(animator.getInt("stance"), 0);

    Clock::setTimeScale(0);
    animator.playAt("Idle", 0);
    world.steps(5);
    EXPECT_EQ(animator.stateTime(), 0);
    animator.unscaledTime = true;
    world.steps(5);
    // Idle's clip is 1 s long, so 5 steps of 0.02 s are 0.1, although the time scale is still 0.
    EXPECT_NEAR(animator.stateTime(), 0.1f, 0.001f);
}

// In the first pose of "left" the Hand entry replaces the one that "bent" brings, so the hand
// turns by 90 about y and not by 10 about x. "right" is its mirror image, with the spine at -40 in
// place of 40. "Arm" starts with weight 0 and stays out of sight until a test raises it.
constexpr const char* figure = R"({
    "parameters": {"lean": "float"},
    "poses": {"bent": {"Spine": [0, 0, 40], "Hand": [10, 0, 0]}},
    "clips": {
        "still": {"length": 1},
        "left": {"poses": [[0, "bent", {"Hand": {"turn": [0, 90, 0], "move": [0, 1, 0]}}],
                           [1, {"Spine": [0, 0, 40]}]]},
        "right": {"like": "left", "mirror": true},
        "wave": {"loop": true, "poses": [[0, {"Hand": [0, 0, 0]}], [0.5, {"Hand": [60, 0, 0]}],
                                         [1, {"Hand": [0, 0, 0]}]]},
        "glow": {"length": 1, "fields": {"Lamp.range": [[0, 1], [1, 3]], "Hand/on": [[0, false]]}}
    },
    "layers": [
        {"states": {"Lean": {"blendBy": "lean", "clips": [[-1, "left"], [1, "right"]]},
                    "Glow": {"clip": "glow"}, "Still": {"clip": "still"}}},
        {"name": "Arm", "weight": 0, "bones": ["Hand"], "states": {"Wave": {"clip": "wave"}}}
    ]
})";

class Lamp : public Component {
public:
    // Outside the 1 to 3 that "glow" writes, so the value given back can't be taken for an
    // animated one.
    float range = 7;
};
COMPONENT(Lamp, Component, FIELDS(range))

/// A spine with a hand on it, and a lamp.
struct Puppet {
    explicit Puppet(AnimationWorld& world) : animator(world.animator(figure)) {
        hand.setLocalPosition({1, 0, 0});
    }
    // Members are made in the order of their declaration, and each object needs the one above it:
    // the spine hangs below the animator, the hand below the spine. All are references to objects
    // of the world, so the tests can unpack a Puppet into names.
    Animator& animator;
    Lamp& lamp = animator.object().add<Lamp>();
    SceneObject& spine = createObject("Spine", &animator.object());
    SceneObject& hand = createObject("Hand", &spine);
};

// Compares the turns themselves, because different triples of angles can describe the same turn.
void expectTurn(const SceneObject& bone, Vec3 angles) {
    EXPECT_LT(angleBetween(bone.localRotation(), fromEuler(angles)), 1)
        << bone.name << " is turned " << text::join(toEuler(bone.localRotation()));
}

TEST(Animator, PosesBonesByLayers) {
    AnimationWorld world;
    auto [animator, lamp, spine, hand] = Puppet(world);
    // Beyond the outermost clip at -1 the value counts as -1, so "left" plays unmixed.
    animator.setFloat("lean", -2);
    world.steps(1);
    expectTurn(spine, {0, 0, 40});
    expectTurn(hand, {0, 90, 0});
    // A "move" in a pose is added to the bone's own place: (1, 0, 0) + (0, 1, 0).
    EXPECT_EQ(hand.localPosition(), Vec3(1, 1, 0));
    animator.setFloat("lean", 0.5f);  // three quarters of the way to the right
    world.steps(1);
    // A quarter of 40 and three quarters of -40 are 10 - 30 = -20.
    expectTurn(spine, {0, 0, -20});

    // A layer above takes over its bones and leaves the others.
    animator.setLayerWeight(1, 1);
    // Wave belongs to the second layer and is found there by its name; the first goes on with
    // Lean. Half way through the clip the hand is at its peak of 60, and speed 0 holds it there.
    animator.playAt("Wave", 0.5f);
    animator.speed = 0;
    world.steps(1);
    expectTurn(hand, {60, 0, 0});
    expectTurn(spine, {0, 0, -20});

    // A bone that is taken away does as others like; put back, it is posed again.
    hand.setParent(nullptr);
    hand.setPose({5, 5, 5}, noTurn);
    world.steps(1);
    EXPECT_EQ(hand.position(), Vec3(5, 5, 5));
    hand.setParent(&spine);
    world.steps(1);
    expectTurn(hand, {60, 0, 0});
    EXPECT_EQ(world.log.errors(), Lines{});
}

// The four bones share the name "Tip", so the group gives paths to tell them apart. Mirroring
// swaps L and R in these: FrontL and BackR become FrontR and BackL.
TEST(Animator, PosesLimbsThatAreAlikeAsOne) {
    AnimationWorld world;
    Animator& animator = world.animator(R"({
        "groups": {"Tips": ["FrontL/Link/Tip", "BackR/Link/Tip"]},
        "clips": {"bend": {"poses": [[0, {"Tips": [30, 0, 0]}]]}, "others": {"like": "bend", "mirror": true}},
        "layers": [{"states": {"Bend": {"clip": "bend"}}}, {"states": {"Others": {"clip": "others"}}}]
    })");
    std::vector<SceneObject*> tips;
    for (const char* limb : {"FrontL", "FrontR", "BackL", "BackR"})
        tips.push_back(
            &createObject("Tip", &createObject("Link", &createObject(limb, &animator.object()))));
    animator.setLayerWeight(1, 0);
    world.steps(1);
    // By the order in which they were created, 0 is FrontL and 3 is BackR, the two that the group
    // names.
    for (const int bent : {0, 3}) expectTurn(*tips[std::size_t(bent)], {30, 0, 0});
    for (const int still : {1, 2}) expectTurn(*tips[std::size_t(still)], {0, 0, 0});
    animator.setLayerWeight(1, 1);
    world.steps(1);
    // The second layer bends the other two and leaves the first pair to the layer below. A turn
    // about x stays 30 when mirrored.
    for (const SceneObject* tip : tips) expectTurn(*tip, {30, 0, 0});
    EXPECT_EQ(world.log.errors(), Lines{});
}

TEST(Animator, TakesNoMemoryWhileItRuns) {
    AnimationWorld world;
    auto [animator, lamp, spine, hand] = Puppet(world);
    animator.setLayerWeight(1, 1);
    // Whatever has to be allocated at the start may be allocated in these steps; the count begins
    // after them.
    world.steps(100);
    const long before = allocationCount();
    world.steps(100);
    EXPECT_EQ(allocationCount(), before);
}

TEST(Animator, BlendsFromWhatIsShown) {
    AnimationWorld world;
    auto [animator, lamp, spine, hand] = Puppet(world);
    animator.setFloat("lean", -1);
    world.steps(1);
    animator.crossFade("Still", 0.2f);
    world.steps(5);
    // 5 steps are 0.1 s, half of the blend from 40 to the 0 of Still.
    expectTurn(spine, {0, 0, 20});
    animator.crossFade("Lean", 0.1f);  // in the middle of the way
    world.frames(1, 0.05);
    // Half way from the 20 that was shown to 40. A blend that began at Still's pose would be at 20
    // here.
    expectTurn(spine, {0, 0, 30});
    world.frames(1, 0.05);
    expectTurn(spine, {0, 0, 40});
}

TEST(Animator, AnimatesFieldsAndGivesThemBack) {
    AnimationWorld world;
    auto [animator, lamp, spine, hand] = Puppet(world);
    animator.play("Glow");
    world.steps(25);
    // 25 steps are 0.5 s, half way from 1 to 3.
    EXPECT_NEAR(lamp.range, 2, 0.01);
    EXPECT_FALSE(hand.isOn());
    animator.play("Still");
    // Still says nothing of the lamp or of the hand's switch, so one step in it has to bring back
    // what they were before Glow.
    world.steps(1);
    EXPECT_EQ(lamp.range, 7);
    EXPECT_TRUE(hand.isOn());
}

class Walker : public Component {
public:
    Vec3 walked{0};
    // A component with this operation gets the motion in place of the object, which then stays
    // where it is.
    void onRootMotion(Vec3 move, Quat) override { walked += move; }
};
COMPONENT(Walker, Component)

TEST(Animator, MovesTheObjectOrAsksIt) {
    AnimationWorld world;
    Animator& animator = world.animator(R"({
        "clips": {"dash": {"length": 0.5, "loop": true, "move": [[0, [0, 0, 0]], [0.5, [0, 0, 2]]],
                           "turn": [[0, 0], [0.5, 90]]},
                  "run": {"length": 0.5, "loop": true, "move": [[0, [0, 0, 0]], [0.5, [0, 0, 2]]]}},
        "layers": [{"states": {"Run": {"clip": "run"}, "Dash": {"clip": "dash"}}}]})");
    SceneObject& object = animator.object();
    object.setRotation(fromEuler({0, 90, 0}));
    world.steps(25);
    EXPECT_EQ(object.position(), Vec3(0));  // on the spot
    animator.rootMotion = true;
    world.steps(50);
    // 50 steps are two loops of 2 units each. The second adds to the first instead of jumping
    // back, and since the object is turned by 90 degrees, forward is x.
    EXPECT_LT(distance(object.position(), {4, 0, 0}), 0.01f);

    animator.play("Dash");
    world.steps(25);
    EXPECT_NEAR(toEuler(object.rotation()).y, 180, 0.1);
    Walker& walker = object.add<Walker>();
    const Vec3 before = object.position();
    animator.play("Run");
    world.steps(25);
    EXPECT_EQ(object.position(), before);
    // Dash has left the object facing 180 degrees, so one loop of Run leads to -z: the motion
    // arrives already turned into the world's directions.
    EXPECT_LT(distance(walker.walked, {0, 0, -2}), 0.01f);
}

TEST(Animator, RunsAgainstWallsNotThroughThem) {
    AnimationWorld world;
    world.add<Physics>();
    SceneObject& runner = createObject("Runner");
    runner.add<Body>([](Body& body) { body.useGravity = false; });
    runner.add<SphereCollider>();
    SceneObject& wall = createObject("Wall");
    wall.setPosition({0, 0, 3});
    wall.add<BoxCollider>([](BoxCollider& box) { box.size = {4, 4, 0.2f}; });
    Animator& animator = world.animator(R"({
        "clips": {"run": {"length": 1, "loop": true, "move": [[0, [0, 0, 0]], [1, [0, 0, 12]]]},
                  "stand": {"length": 1}},
        "layers": [{"states": {"Run": {"clip": "run"}, "Stand": {"clip": "stand"}}}]})");
    // The animator sits below the body, and its root motion has to move that body, not its own
    // object.
    animator.object().setParent(&runner);
    animator.rootMotion = true;
    world.frames(6, 1.0 / 60);
    // 0.1 s at 12 units a second is about 1.2; the margin leaves room for frames and physics steps
    // that don't end together.
    EXPECT_NEAR(runner.position().z, 1, 0.25f);
    world.frames(60, 1.0 / 60);
    // The near face of the wall is at 3 - 0.1 = 2.9, so a centre at 2.4 leaves 0.5 for the sphere.
    // Without the wall the runner would be beyond 12 by now.
    EXPECT_NEAR(runner.position().z, 2.4f, 0.1f);
    // Now the animator runs on while physics stands still, and the motion that it finds must not
    // cause an error.
    animator.unscaledTime = true;
    Clock::setTimeScale(0);  // what moves by physics stands still then
    world.frames(2);
    Clock::setTimeScale(1);
    EXPECT_EQ(world.log.errors(), std::vector<std::string>{});
    animator.play("Stand");
    world.steps(2);
    // Stand has no "move", so the speed of the run must not remain on the body.
    EXPECT_EQ(runner.get<Body>()->velocity().z, 0);
}

TEST(Animator, SaysWhatIsWrongWithAFile) {
    AnimationWorld world;
    Animator& animator = world.animator(R"({
        "parameters": {"speed": "flote"},
        "poses": {"bent": {"Tail": [0, 0, 0]}},
        "clips": {
            "idle": {"length": "long", "poses": [[0, "bnet"]]},
            "blow": {"events": [[0.1, "Hti"], [0.2]], "poses": [[0, {"Tail": [0, 0, 0]}]],
                     "fields": {"Lamp.colour": [[0, 1]]}},
            "copy": {"like": "nobody/blow"}
        },
        "layers": [{"start": "Idle", "states": {
            "Idle": {"clip": "idel", "next": [{"to": "Blow", "when": "sped > 1"}, {"to": "Bow"},
                                              {"to": "Blow", "when": "speed >> 1"},
                                              {"to": "Blow", "when": "speed < 1 or speed > 2"}, {"to": "Blow"}]},
            "Blow": {"clip": "blow", "colour": "red"}}}]})");
    animator.object().add<Listener>();
    // Of Idle's transitions only the last is intact. It has no condition and leads to Blow within
    // these steps.
    world.steps(60);
    EXPECT_EQ(animator.currentState(), "Blow");  // the rest works
    const char* complaints[] = {
        R"(parameters.speed: expected one of "bool" "int" "float" "trigger", found "flote")",
        R"(layers[0].states.Blow.colour: expected a field of StateText, found "red")",
        R"(clips.idle: expected the name of one of the poses, found "bnet")",
        R"(clips.idle.length: expected a number, found "long")",
        R"(clips.blow.events[1]: expected [time, "Operation"] or [time, "Operation", argument], found [0.2])",
        R"(clips.blow.fields.Lamp.colour: expected "Component.field" with a switch or numbers in it, or one of on, position, rotation and scale, found "Lamp.colour")",
        R"(clips.copy: expected the name of another clip in "like", found "nobody/blow")",
        R"(expected a pose that a clip takes, found "bent")",
        R"(layers[0].states.Idle: expected the name of a clip, found "idel")",
        R"(layers[0].states.Idle.next[0]: expected the name of a parameter, found "sped")",
        R"(layers[0].states.Idle.next[1]: expected the name of a state in this layer, found "Bow")",
        R"(layers[0].states.Idle.next[2]: expected a condition like "slash and speed > 0.5 and not dead", found "speed >> 1")",
        R"(layers[0].states.Idle.next[3]: expected a condition like "slash and speed > 0.5 and not dead", found "speed < 1 or speed > 2")",
        R"(Tail: there is no such bone below Actor)",
        R"(clips.blow: Hti: no component of Actor takes this event)",
    };
    Lines expected;
    for (const char* complaint : complaints)
        expected.push_back(text::join("animators/Actor.json: ", complaint));
    // The whole list is compared, so each complaint has to come once in spite of 60 steps, and in
    // this order: what can't be read, then clips, then states, then what the object itself lacks.
    EXPECT_EQ(world.log.errors(), expected);

    world.log.forget();
    // A parameter set on an animator without a file adds no complaint of its own; the missing file
    // is reported alone.
    world.make<Animator>("Lost", [](Animator& a) { a.data = "nowhere"; }).setBool("dead", true);
    world.steps(1);
    EXPECT_EQ(world.log.errors(), Lines{"animators/nowhere.json: there is no such file"});
}

}  // namespace
