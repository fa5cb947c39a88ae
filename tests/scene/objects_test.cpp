// Looking things up, switching and ending them, and who hears what on the way.

#include <gtest/gtest.h>

#include "engine/core/living.h"
#include "tests/support/test_world.h"

namespace {

using Lines = std::vector<std::string>;

class Animal : public Component {
public:
    virtual const char* noise() const = 0;
};
COMPONENT(Animal, Component)

class Dog : public Animal {
public:
    const char* noise() const override { return "wuff"; }
};
COMPONENT(Dog, Animal)

class Cat : public Animal {
public:
    const char* noise() const override { return "miau"; }
};
COMPONENT(Cat, Animal)

TEST(LookUps, FindByBaseInTheOrderOfTheTree) {
    TestWorld world;
    SceneObject& house = createObject("House");
    SceneObject& cellar = createObject("Cellar", &house);
    SceneObject& attic = createObject("Attic", &house);
    // The cat is added first but hangs in the later branch. The dog is found first all the same,
    // because the order of the tree counts and not that of creation.
    Cat& cat = attic.add<Cat>();
    Dog& dog = cellar.add<Dog>();

    // get() looks at the object itself only, and the house has no animal of its own.
    EXPECT_EQ(house.get<Animal>(), nullptr);
    EXPECT_STREQ(house.getInChildren<Animal>()->noise(), "wuff");
    EXPECT_EQ(house.getAllInChildren<Animal>(), (std::vector<Animal*>{&dog, &cat}));
    EXPECT_EQ(createObject("Basket", &attic).getInParents<Animal>(), &cat);
    cellar.setOn(false);
    // What is switched off is passed over unless the caller asks for it with true. all() leaves it
    // out as well, whereas find() includes it unless told false.
    EXPECT_EQ(house.getInChildren<Animal>(), &cat);
    EXPECT_EQ(house.getInChildren<Animal>(true), &dog);
    EXPECT_EQ(world.all<Cat>().size(), 1u);
    EXPECT_EQ(world.all<Dog>().size(), 0u);

    house.tag = "Home";
    EXPECT_EQ(world.findWithTag("Home"), &house);
    EXPECT_EQ(world.find("Cellar"), &cellar);
    EXPECT_EQ(world.find("Cellar", false), nullptr);
    EXPECT_EQ(house.child("Attic/Basket")->path(), "House/Attic/Basket");
    // Moving the attic to the front pushes the cellar from 0 to 1.
    attic.setSiblingIndex(0);
    EXPECT_EQ(house.child(0), &attic);
    EXPECT_EQ(cellar.siblingIndex(), 1);
}

/// Does something in one of its hooks and goes on.
class Doer : public Component {
public:
    std::function<void(Doer&)> inStep, inFocus, inDisable, inDestroy;
    int doneSteps = 0, disabled = 0;
    void onStep() override {
        if (inStep) inStep(*this);
        // Counted after the callback, so a step that throws isn't counted.
        ++doneSteps;
    }
    void onFocus(bool) override {
        if (inFocus) inFocus(*this);
    }
    void onDisable() override {
        ++disabled;
        if (inDisable) inDisable(*this);
    }
    void onDestroy() override {
        if (inDestroy) inDestroy(*this);
    }
    void Count() { ++doneSteps; }
    void EndAtOnce() {
        // The component goes with its object here, so nothing after this line may touch a member.
        object().destroyNow();
        throw std::runtime_error("too late");
    }
};
COMPONENT(Doer, Component, CALLS(Count, EndAtOnce))

TEST(Living, LeavesOutTheGapsOfAList) {
    TestWorld world;
    // Declares three references, of which the first stays empty.
    const Ref<Dog> none, first = &world.make<Dog>("First"), last = &world.make<Dog>("Last");
    std::vector<Ref<Dog>> dogs{none, first, none, last, none};
    const auto names = [](auto&& range) {
        std::string all;
        for (Dog& dog : range) all += dog.object().name + " ";
        return all;
    };
    EXPECT_EQ(names(living(dogs)), "First Last ");
    EXPECT_EQ(names(living({none, last})), "Last ");
    first->object().destroy();
    world.steps(1);
    // First is gone by now and becomes a gap like the others. The exchange also empties dogs, so
    // the last look goes over an empty list.
    EXPECT_EQ(names(living(std::exchange(dogs, {}))), "Last ") << "a list of its own";
    EXPECT_EQ(names(living(dogs)), "");
}

TEST(Switching, InItsOwnStepLetsTheStepEndAndNothingFollow) {
    TestWorld world;
    Doer& doer = world.make<Doer>();
    // Switching off in the middle of a step doesn't cut it short: the count still goes up to 1,
    // and the two steps after it don't happen.
    doer.inStep = [](Doer& d) { d.object().setOn(false); };
    world.steps(3);
    EXPECT_EQ(doer.doneSteps, 1);
    EXPECT_EQ(doer.disabled, 1);
    EXPECT_EQ(doer.object().send("Count"), 0);  // nothing reaches an object that is off
    doer.setEnabled(false);
    doer.inStep = nullptr;
    doer.object().setOn(true);
    EXPECT_EQ(doer.object().send("Count"), 1);  // but a disabled component
    world.steps(1);
    // One step and one message make 2; the disabled component took no part in the last step.
    EXPECT_EQ(doer.doneSteps, 2);
}

TEST(Failures, EndOneStepAndNothingElse) {
    TestWorld world;
    Doer& clumsy = world.make<Doer>("Clumsy");
    // Using an empty reference throws, which makes the step fail.
    clumsy.inStep = [](Doer&) { Ref<Doer>()->Count(); };
    const Doer& next = world.make<Doer>("Next");
    world.steps(2);
    EXPECT_EQ(next.doneSteps, 2);
    // One error for each of the two steps: a failure doesn't switch the component off, and Next
    // gets its step both times.
    ASSERT_EQ(world.log.errors().size(), 2u);
    EXPECT_TRUE(world.log.errors()[0].starts_with("Clumsy (Doer): "));
}

TEST(Hooks, MayRunTheirOwnKindWhileOthersLeave) {
    TestWorld world;
    std::vector<Doer*> doers;
    int heard = 0;
    for (int i = 0; i < 8; ++i) doers.push_back(&world.make<Doer>());
    world.steps(1);
    doers.back()->inFocus = [&](Doer&) { ++heard; };
    doers.front()->inFocus = [&](Doer& first) {
        // Cleared before the inner run, which would otherwise call this same function again
        // without end.
        first.inFocus = nullptr;
        for (int i = 1; i < 7; ++i) doers[std::size_t(i)]->setEnabled(false);
        world.runHook(Hook::focus, true);
    };
    world.runHook(Hook::focus, true);
    // The last one hears the inner run and then the rest of the outer one. The six disabled in
    // between must not upset the list that the outer run is still going through.
    EXPECT_EQ(heard, 2);
}

TEST(Failures, MayComeFromWhoHasEndedItselfAtOnce) {
    TestWorld world;
    SceneObject& object = world.make<Doer>().object();
    object.add<Doer>();
    // The first Doer takes its whole object away, so the second no longer gets the message and the
    // count is 1. With the object gone its name can't be read, hence "(gone)" in the log.
    EXPECT_EQ(object.send("EndAtOnce"), 1);
    EXPECT_EQ(world.log.errors(), Lines{"(gone): EndAtOnce: too late"});
}

TEST(Destroying, OneComponentLeavesItsObject) {
    TestWorld world;
    SceneObject& object = createObject("Object");
    const Ref<Doer> doer = &object.add<Doer>();
    const Ref<Dog> dog = &object.add<Dog>();
    dog->destroy();
    // destroy() only marks the component; the reference becomes empty when the frame is over. The
    // other component on the object stays.
    EXPECT_TRUE(dog);
    world.steps(1);
    EXPECT_FALSE(dog);
    EXPECT_TRUE(doer);
}

TEST(Destroying, LastHooksRunWhenASceneClosesAndMayLookAround) {
    TestWorld world;
    world.open("small_room");
    Doer& doer = world.make<Doer>("Doer");
    // Starts as true, so false at the end proves that the hook has run and its search came back
    // empty.
    bool foundFriend = true;
    doer.inDestroy = [&](Doer&) { foundFriend = ::world().find("Nobody") != nullptr; };
    const Ref<Doer> seen = &doer;
    world.open("faulty");
    EXPECT_FALSE(foundFriend);
    EXPECT_FALSE(seen);
}

TEST(Destroying, WhatALastHookHangsOnTheDyingGoesWithIt) {
    TestWorld world;
    Doer& doer = world.make<Doer>("Doer");
    Ref<SceneObject> late;
    // The new object hangs below one that is already on its way out and has to go in the same
    // sweep.
    doer.inDestroy = [&](Doer& d) { late = &createObject("Late", &d.object()); };
    doer.object().destroy();
    world.steps(1);
    EXPECT_FALSE(late);
}

TEST(Destroying, ALastHookMayEndOrMoveWhatDiesWithIt) {
    TestWorld world;
    Doer& doer = world.make<Doer>("Doer");
    int ended = 0;
    for (const char* name : {"First", "Second", "Third"})
        createObject(name, &doer.object()).add<Doer>().inDestroy = [&](Doer&) { ++ended; };
    const Ref<SceneObject> moved = doer.object().child("Third");
    doer.inDestroy = [&](Doer& d) {
        // Third leaves the children, so the loop below ends only First and Second. It was already
        // due to die with its old parent and still does, and each last hook runs once: 3 in all.
        moved->setParent(nullptr);
        while (SceneObject* child = d.object().child(0)) child->destroyNow();
    };
    doer.object().destroy();
    world.steps(1);
    EXPECT_EQ(ended, 3);
    EXPECT_FALSE(moved);
}

TEST(Destroying, AListThatIsSwitchedOffMayEndItsRowsAtOnce) {
    TestWorld world;
    Doer& list = world.make<Doer>("List");
    int disabled = 0;
    createObject("Row", &list.object()).add<Doer>().inDestroy = [&](Doer& row) {
        // Read inside the last hook, because the row is gone afterwards. The 1 says that the row
        // was disabled exactly once, although it ended while its parent was just being switched
        // off.
        disabled = row.disabled;
    };
    world.steps(1);
    list.inDisable = [](Doer& d) { d.object().child(0)->destroyNow(); };
    list.object().setOn(false);
    EXPECT_EQ(disabled, 1);
    world.steps(1);
}

TEST(Destroying, NothingThatALastHookMakesInAClosingSceneStaysForEver) {
    TestWorld world;
    world.open("small_room");
    Ref<SceneObject> late;
    // Made without a parent while the old scene closes. It must not slip into the next scene or
    // stay behind without one.
    world.make<Doer>("Doer").inDestroy = [&](Doer&) { late = &createObject("Late"); };
    world.open("faulty");
    EXPECT_FALSE(late);
}

/// Writes down when it has its turn in the frame.
class Turns : public WorldPart {
public:
    // Keeps a reference only, so the diary has to outlive the world that owns this part.
    explicit Turns(Lines& diary) : diary(diary) {}
    void takeEvents() override { diary.push_back("events"); }
    void simulate(float) override { diary.push_back("simulation"); }
    void animate(float) override { diary.push_back("animation"); }
    void pose(float) override { diary.push_back("pose"); }
    void present() override { diary.push_back("picture"); }

private:
    Lines& diary;
};

class Chronicler : public Component {
public:
    // Shared by the whole class and has to be set before the first hook runs.
    static inline Lines* diary;
    void onStart() override { diary->push_back("start"); }
    void onStep() override { diary->push_back("step"); }
    void onFrame() override { diary->push_back("frame"); }
    void onLateFrame() override { diary->push_back("late"); }
    void onDestroy() override { diary->push_back("destroyed"); }
    Routine write() {
        // Carries on after the frame hooks of the next frame and before the animation.
        co_await nextFrame();
        diary->push_back("routine");
        object().destroy();
    }
};
COMPONENT(Chronicler, Component)

TEST(Frame, HasOneOrder) {
    // Declared before the world, so the diary is still there while the world is being taken down.
    Lines diary;
    Chronicler::diary = &diary;
    TestWorld world;
    world.add<Turns>(diary);
    Chronicler& chronicler = world.make<Chronicler>();
    chronicler.startRoutine(chronicler.write());
    world.steps(1);
    // The routine asks for the end of its object in mid-frame, yet "late" and "picture" come
    // first: objects leave when the frame is over.
    EXPECT_EQ(diary, (Lines{"events", "start", "step", "simulation", "frame", "routine",
                            "animation", "pose", "late", "picture", "destroyed"}));
}

}  // namespace
