/*
 * Fills a world with random things whose component does a random deed in each of its hooks, and
 * steps physics, navigation and animation through the result. Meddle picks a target and a deed;
 * the deed may set off further hooks, which lead back to Meddle. The stack busy holds the objects
 * whose deeds are under way: it limits the depth and tells which objects mustn't be ended at once.
 */
#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/animation/spring_bone.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics.h"
#include "tests/support/test_world.h"

namespace {

Random dice;
std::vector<Ref<SceneObject>> busy;  // whose hooks are running

/// In each of its hooks it may do to anybody whatever game code does.
class Meddler : public Component {
public:
    // Defined behind the table of deeds, because the deeds need this class whole and Meddle needs
    // the table.
    void Meddle();

    void onCreate() override { Meddle(); }
    void onEnable() override { Meddle(); }
    void onStart() override { Meddle(); }
    void onStep() override { Meddle(); }
    void onFrame() override { Meddle(); }
    void onLateFrame() override { Meddle(); }
    void onDisable() override { Meddle(); }
    void onDestroy() override { Meddle(); }
    void onTriggerEnter(Collider&) override { Meddle(); }
    void onTriggerExit(Collider&) override { Meddle(); }
    void onCollisionEnter(const Collision&) override { Meddle(); }
    void onCollisionExit(const Collision&) override { Meddle(); }

    // Waits for nextFrame before it meddles, so that deeds also come from a routine and not from
    // hooks alone.
    Routine meddleLater() {
        co_await nextFrame();
        Meddle();
    }
};
COMPONENT(Meddler, Component, CALLS(Meddle))

SceneObject* anybody() {
    const auto all = world().findAll("Thing");
    // The upper end must be left out of the range: with three things the index is 0, 1 or 2.
    return all.empty() ? nullptr : all[std::size_t(dice.range(0, int(all.size())))];
}

Vec3 anywhere() {
    return {dice.range(-2.0f, 2.0f), dice.range(0.0f, 3.0f), dice.range(-2.0f, 2.0f)};
}

void makeThing(SceneObject* parent) {
    const Ref<SceneObject> thing = &createObject("Thing", parent);
    thing->setPosition(anywhere());
    thing->add<BoxCollider>([](BoxCollider& box) { box.isTrigger = dice.chance(0.3f); });
    if (dice.chance(0.5f)) thing->add<Body>([](Body& b) { b.isKinematic = dice.chance(0.3f); });
    if (dice.chance(0.2f)) thing->add<HingeJoint>();
    if (dice.chance(0.2f)) thing->add<SpringBone>();
    if (dice.chance(0.2f)) thing->add<NavMeshCut>();
    thing->add<Meddler>();
}

/// Only who runs a hook must live until that is over.
bool mayEndAtOnce(const SceneObject& object) {
    // Ending an object takes its children along, so one that has a busy object below it has to
    // stay. A Ref in busy that has become empty is passed over.
    return std::none_of(busy.begin(), busy.end(),
                        [&](const auto& one) { return one && one->isBelow(object); });
}
/// Nobody is hung on what is just going: they would go with it, in the middle of their hooks.
bool isEnding(const SceneObject* object) {
    // Climbs to the root, since a doomed ancestor is enough; the null above the root ends the
    // climb with false.
    return object && (object->isDoomed() || isEnding(object->parent()));
}

using Deed = void (*)(Meddler& by, SceneObject& to);
// The order counts: the first three entries make new things, and Meddle leaves them out by their
// index when the world is full.
constexpr Deed deeds[] = {
    [](Meddler&, SceneObject&) { makeThing(nullptr); },
    [](Meddler&, SceneObject& to) { makeThing(&to); },
    [](Meddler&, SceneObject& to) { spawn(Ref(&to)); },
    [](Meddler&, SceneObject& to) { to.destroy(); },
    [](Meddler&, SceneObject& to) {
        if (mayEndAtOnce(to)) to.destroyNow();
    },
    [](Meddler&, SceneObject& to) { to.components().back()->destroy(); },
    [](Meddler&, SceneObject& to) { to.setOn(!to.isOn()); },
    [](Meddler& by, SceneObject&) { by.object().setOn(false); },
    [](Meddler&, SceneObject& to) {
        Component& part = *to.components().front();
        part.setEnabled(!part.isEnabled());
    },
    [](Meddler&, SceneObject& to) { to.setParent(nullptr); },
    [](Meddler& by, SceneObject& to) {
        // Turns down a new parent that is going, and one that hangs below the thing itself, which
        // would close a ring.
        if (!isEnding(&by.object()) && !by.object().isBelow(to)) to.setParent(&by.object());
    },
    [](Meddler&, SceneObject& to) { to.setPosition(anywhere()); },
    [](Meddler&, SceneObject& to) {
        if (auto* box = to.get<BoxCollider>()) box->isTrigger = !box->isTrigger;
    },
    [](Meddler&, SceneObject& to) {
        std::array<physics::Hit, 4> hits;
        physics::sphereSweep(to.position(), 1, axis::right, 2, hits);
    },
    [](Meddler& by, SceneObject& to) {
        navigation::findPath(by, to.position(), Vec3(0), [&by](const NavPath&) { by.Meddle(); });
    },
    [](Meddler& by, SceneObject&) { by.startRoutine(by.meddleLater()); },
    [](Meddler&, SceneObject& to) { to.send("Meddle"); },
    [](Meddler&, SceneObject&) {
        if (dice.chance(0.01f)) scenes::load("cell");
    },
    [](Meddler&, SceneObject&) { throw std::runtime_error("tripped"); },
};

void Meddler::Meddle() {
    constexpr std::size_t deepest = 7;
    constexpr int mostThings = 100;
    SceneObject* to = anybody();
    // Without a limit, deeds that set off hooks could nest until the stack is full. A target
    // without components is passed over because two deeds take the front() or back() of that list.
    if (busy.size() == deepest || !to || to->components().empty() || !dice.chance(0.4f)) return;
    // With 100 things or more the draw starts at 3, past the deeds that make things.
    const int first = world().findAll("Thing").size() < mostThings ? 0 : 3;
    const Deed deed = deeds[dice.range(first, int(std::size(deeds)))];
    busy.push_back(&object());
    try {
        deed(*this, *to);
    } catch (...) {
        // Needed here as well as below: an entry left behind by a deed that throws would count
        // towards the depth from then on.
        busy.pop_back();
        throw;
    }
    busy.pop_back();
}

}  // namespace

/// Under the sanitizers this finds what the engine still holds of things that are gone.
TEST(Hooks, MayDoAnythingToAnybody) {
    for (std::uint64_t seed = 1; seed <= 12; ++seed) {
        // Each round has its own seed, so its chances don't depend on how many the rounds before
        // used up.
        dice.seed(seed);
        TestWorld world;
        world.add<Physics>();
        world.add<Navigation>();
        world.add<Animation>();
        for (int frame = 0; frame < 200; ++frame) {
            if (!world.find("Thing"))
                for (int i = 0; i < 20; ++i) makeThing(nullptr);
            world.frame(0.03);
            world.log.forget();
        }
    }
}
