/*
 * Checks which contact hooks a physics step calls, on which side, and in what order. Each Witness
 * writes the hooks it receives into one shared list as lines such as "Zone + Ball", and a test
 * sets up objects, steps once and compares what step() took from that list. Because all witnesses
 * share the list, its order also shows who was told first. The list and the onEnter callback are
 * static and outlive a test, so the fixture clears both before each one.
 */
#include <gtest/gtest.h>

#include "tests/physics/physics_world.h"

namespace {

using Lines = std::vector<std::string>;

/// Writes down the contacts that reach its object.
class Witness : public Component {
public:
    static inline Lines heard;
    static inline std::function<void()> onEnter;
    static Lines take() { return std::exchange(heard, {}); }

    void onTriggerEnter(Collider& other) override {
        note("+", other);
        // The callback is moved out before it runs, so it fires for one entry only. It comes after
        // the note, so the entry that set it off is already in the list even if the callback
        // destroys this object.
        if (onEnter) std::exchange(onEnter, {})();
    }
    void onTriggerStay(Collider& other) override { note("=", other); }
    void onTriggerExit(Collider& other) override { note("-", other); }
    void onCollisionEnter(const Collision& hit) override {
        note("hits", hit.other);
        // Keeps the first contact of the latest blow by value, so a test can read it after the
        // step. An empty contact list would break this line.
        last = {hit.contacts[0], hit.relativeVelocity};
    }
    void onCollisionStay(const Collision& hit) override { note("on", hit.other); }
    void onCollisionExit(const Collision& hit) override { note("off", hit.other); }

    struct Blow {
        ContactPoint contact;
        Vec3 relativeVelocity{0};
    } last;

private:
    void note(std::string_view what, const Collider& other) const {
        heard.push_back(text::join(object().name, ' ', what, ' ', other.object().name));
    }
};
COMPONENT(Witness, Component)

class Contacts : public testing::Test {
protected:
    Contacts() { Witness::take(), Witness::onEnter = {}; }
    PhysicsWorld world;

    SceneObject& watched(SceneObject& object) {
        object.add<Witness>();
        return object;
    }
    // The default size of 2 reaches one unit from the centre each way, so a zone at the origin
    // spans -1 to 1.
    SceneObject& zone(Vec3 place, Vec3 size = Vec3(2)) {
        SceneObject& object = world.box("Zone", place, size);
        object.get<Collider>()->isTrigger = true;
        return watched(object);
    }
    Lines step() {
        world.steps(1);
        return Witness::take();
    }
};

TEST_F(Contacts, TriggerTellsBothSidesOfEachPair) {
    SceneObject& zone = this->zone({0, 0, 0});
    SceneObject& ball = watched(world.ball("Ball", {5, 0, 0}));
    giveBody(ball, true);
    EXPECT_EQ(step(), Lines{});
    ball.setPosition({0.5f, 0, 0});
    EXPECT_EQ(step(), (Lines{"Zone + Ball", "Ball + Zone"}));
    EXPECT_EQ(step(), (Lines{"Zone = Ball", "Ball = Zone"}));
    // This time the side without a body moves away, and the exit must still reach both.
    zone.setPosition({0, 9, 0});
    EXPECT_EQ(step(), (Lines{"Zone - Ball", "Ball - Zone"}));
    EXPECT_EQ(step(), Lines{});
}

TEST_F(Contacts, StandingBodyNoticesATriggerThatAppears) {
    for (const bool isKinematic : {true, false}) {
        world.floor();
        SceneObject& sleeper = watched(world.ball("Sleeper", {0, 0.5f, 0}));
        giveBody(sleeper, isKinematic);
        // Gives the dynamic ball time to come to rest before the zone appears around it.
        world.steps(200);
        Witness::take();
        SceneObject& zone = this->zone({0, 0, 0});
        const Lines heard = step();
        // The dynamic sleeper also lies on the floor and may report that in the same step, so the
        // wanted line is counted instead of comparing the whole list.
        EXPECT_EQ(std::count(heard.begin(), heard.end(), "Sleeper + Zone"), 1) << isKinematic;
        zone.destroyNow();
        sleeper.destroyNow();
        step();
    }
}

// All three overlap, but none has a body, and a pair without a body gets no hooks.
TEST_F(Contacts, StillThingsMeetNobody) {
    zone({0, 0, 0});
    zone({1, 0, 0});
    watched(world.ball("Rock", {0, 0, 0}));
    EXPECT_EQ(step(), Lines{});
}

TEST_F(Contacts, BlowIsToldFromBothSides) {
    SceneObject& floor = watched(world.floor());
    // The underside of the ball starts at 0.05, just clear of the floor, so the first step hears
    // nothing and the second one tells of the blow.
    SceneObject& ball = watched(world.ball("Ball", {2, 0.55f, 0}));
    giveBody(ball).setVelocity({0, -10, 0});
    EXPECT_EQ(step(), Lines{});
    EXPECT_EQ(step(), (Lines{"Floor hits Ball", "Ball hits Floor"}));
    const Witness::Blow onBall = ball.get<Witness>()->last, onFloor = floor.get<Witness>()->last;
    // The normal points from the other collider towards the one who hears: up for the ball, down
    // for the floor.
    EXPECT_NEAR(onBall.contact.normal.y, 1, 1e-3);
    EXPECT_NEAR(onFloor.contact.normal.y, -1, 1e-3);
    EXPECT_NEAR(onBall.contact.point.x, 2, 0.01);
    EXPECT_NEAR(onBall.contact.point.y, 0, 0.01);
    // The velocity is the hearer's own minus the other's. The ball brings 10 downwards plus about
    // 0.2 from one step of gravity (9.8 times 0.02 s).
    EXPECT_NEAR(onBall.relativeVelocity.y, -10.2, 0.1);
    EXPECT_NEAR(onFloor.relativeVelocity.y, 10.2, 0.1);
    EXPECT_EQ(step(), (Lines{"Floor on Ball", "Ball on Floor"}));
    ball.setPosition({0, 5, 0});
    EXPECT_EQ(step(), (Lines{"Floor off Ball", "Ball off Floor"}));
}

TEST_F(Contacts, ReachTheBodysObjectAndDisabledComponentsButNothingThatIsOff) {
    SceneObject& knight = watched(createObject("Knight"));
    giveBody(knight, true);
    SceneObject& sword = createObject("Sword", &knight);
    // A disabled component still hears of contacts. The sword has the collider and the knight the
    // body, so both are told, while the zone hears of the sword's collider once.
    watched(sword).get<Witness>()->setEnabled(false);
    sword.add<BoxCollider>();
    zone({0, 0, 0});
    const Lines all = step();
    EXPECT_EQ(all, (Lines{"Sword + Zone", "Knight + Zone", "Zone + Sword"}));
    sword.setOn(false);
    // Neither the sword, which is off, nor the knight, whose collider it was, is told of the exit.
    EXPECT_EQ(step(), Lines{"Zone - Sword"});
}

TEST_F(Contacts, SurvivorHearsOfEveryWayToGoInTheNextStep) {
    const std::pair<const char*, void (*)(SceneObject&)> ways[] = {
        {"switched off", [](SceneObject& o) { o.setOn(false); }},
        {"collider disabled", [](SceneObject& o) { o.get<Collider>()->setEnabled(false); }},
        {"collider destroyed", [](SceneObject& o) { o.get<Collider>()->destroy(); }},
        {"destroyed", [](SceneObject& o) { o.destroy(); }},
        {"destroyed now", [](SceneObject& o) { o.destroyNow(); }},
    };
    zone({0, 0, 0});
    for (const auto& [name, go] : ways) {
        SceneObject& ball = world.ball("Ball", {0, 0, 0});
        giveBody(ball, true);
        EXPECT_EQ(step(), Lines{"Zone + Ball"}) << name;
        go(ball);
        // Going calls no hook by itself; the exit waits for the next step. There the zone can
        // still read the name of the ball, even if that was destroyed.
        EXPECT_EQ(Witness::take(), Lines{}) << name;
        world.frames(1, 0);  // whatever is doomed really goes
        EXPECT_EQ(step(), Lines{"Zone - Ball"}) << name;
        EXPECT_EQ(step(), Lines{}) << name;
    }
}

TEST_F(Contacts, WhoIsDestroyedInAHookHearsNothingMore) {
    SceneObject& shot = watched(world.ball("Shot", {0, 0, 0}));
    giveBody(shot, true);
    zone({0, 0, 0}).name = "Zone1";
    zone({0, 0, 0}).name = "Zone2";
    // destroy() leaves the shot in place until the frame ends, but it hears nothing from then on:
    // "Shot + Zone2" is missing, while both zones get their enter and exit.
    Witness::onEnter = [&] { shot.destroy(); };
    world.frames(1, 0.06);  // three steps before it really goes
    EXPECT_EQ(Witness::take(), (Lines{"Shot + Zone1", "Zone1 + Shot", "Zone2 + Shot",
                                      "Zone1 - Shot", "Zone2 - Shot"}));
}

TEST_F(Contacts, AHookMayEndTheOtherSideAtOnce) {
    SceneObject& shot = world.ball("Shot", {0, 0, 0});
    giveBody(shot, true);
    // zone() has already added one Witness, so the object now has two. The first ends the shot at
    // once, and the second must not be called with a collider that is gone.
    watched(zone({0, 0, 0}));  // two that hear of it
    Witness::onEnter = [&] { shot.destroyNow(); };
    EXPECT_EQ(step(), Lines{"Zone + Shot"});
    EXPECT_EQ(world.log.errors(), Lines{});
}

TEST_F(Contacts, SolidTurnsIntoTrigger) {
    world.floor();
    SceneObject& ember = watched(world.ball("Ember", {0, 0.5f, 0}));
    giveBody(ember);
    // Takes the "hits" line of the first step out of the way, so that the next step shows only the
    // lasting contact.
    step();
    EXPECT_EQ(step(), Lines{"Ember on Floor"});
    ember.get<Collider>()->isTrigger = true;
    // The change ends the solid contact and begins a trigger contact within one step, in that
    // order.
    EXPECT_EQ(step(), (Lines{"Ember off Floor", "Ember + Floor"}));
    world.steps(30);
    EXPECT_LT(ember.position().y, -1);  // nothing holds it any more
}

TEST_F(Contacts, LayersApartPassThroughEachOther) {
    world.floor().setLayer("World");
    SceneObject& player = world.ball("Player", {0, 0.5f, 0});
    player.setLayer("Player");
    SceneObject& corpse = watched(world.ball("Corpse", {0, 0.5f, 0}));
    corpse.setLayer("Corpses");
    giveBody(corpse);
    // Both balls start in the same place on the floor, yet the corpse reports only the floor while
    // its layer and the player's do not meet.
    giveBody(player);
    step();
    EXPECT_EQ(step(), Lines{"Corpse on Floor"});
    // A new layer counts from the next step, even for bodies that already overlap.
    corpse.setLayer("Enemy");
    EXPECT_EQ(step(), (Lines{"Corpse on Floor", "Corpse hits Player"}));
}

}  // namespace
