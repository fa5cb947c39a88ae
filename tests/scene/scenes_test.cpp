/*
 * Checks how scene files become objects and how scenes are opened, closed and kept apart. Sign
 * carries a text and references for the files to fill, and counts its hooks in statics shared by
 * all signs. Loading only asks: the change of scenes happens at the start of a later frame, where
 * the old scene closes, the new objects get their creation hooks, the listeners hear of it and the
 * start hooks come last. Mistakes in the files end up as lines in the log, which many cases
 * compare.
 */
#include "engine/scene/scenes.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "tests/support/test_world.h"

namespace {

using Lines = std::vector<std::string>;

class Sign : public Component {
public:
    std::string words;
    Ref<SceneObject> arrow;
    Ref<Sign> other;
    Ref<Component> part;

    // These outlive a world, so a test that compares them sets them back first.
    static inline int created = 0, started = 0;
    static inline std::string wordsAtCreation;
    void onCreate() override {
        ++created;
        // Keeps the text as the hook finds it, which shows whether the fields were filled before
        // creation. The latest sign created overwrites it.
        wordsAtCreation = words;
    }
    void onStart() override { ++started; }
};
COMPONENT(Sign, Component, FIELDS(words, arrow, other, part))

class Nail : public Component {};
COMPONENT(Nail, Component)

TEST(SceneFile, BuildsObjectsFieldsReferencesAndTemplates) {
    TestWorld world;
    Sign::created = 0;
    world.open("small_room");
    const Sign* room = world.find("Room")->get<Sign>();
    EXPECT_EQ(room->words, "Welcome");
    EXPECT_EQ(room->arrow->tag, "Exit");
    EXPECT_EQ(room->other->words, "Hall");
    EXPECT_EQ(room->part, room->other) << "not the first component there";
    EXPECT_LT(distance(room->arrow->position(), Vec3(12, 0, 0)), 1e-4f);

    const SceneObject* lamp = world.find("Lamp");
    EXPECT_EQ(lamp->tag, "Lamp");
    EXPECT_EQ(lamp->get<Sign>()->words, "changed");
    // The reference inside the template leads to the lamp's own light, not to the one in the
    // template.
    EXPECT_EQ(lamp->get<Sign>()->arrow, lamp->child("Light"));
    EXPECT_EQ(lamp->child("Light")->position(), Vec3(1, 7, 3));
    // The scene's Sign changes the one from the template instead of adding a second.
    EXPECT_EQ(lamp->components().size(), 1u);

    // Off since the scene loaded: no creation hook before it is switched on.
    EXPECT_EQ(Sign::created, 3);
    world.find("Off")->setOn(true);
    EXPECT_EQ(Sign::created, 4);
    EXPECT_EQ(world.log.errors(), Lines{});
}

TEST(SceneFile, ChildrenFromATemplateAreChangedAndOthersAddedEvenWithTheSameName) {
    TestWorld world;
    world.open("two_lamps");
    const SceneObject* lamp = world.find("Lamp");
    ASSERT_EQ(lamp->children().size(), 3);
    // Still a single component: the change was merged into the template's child, while the two
    // others came as children of their own.
    EXPECT_EQ(lamp->child(0)->components().size(), 1u);
    EXPECT_EQ(lamp->child(0)->get<Sign>()->words, "changed");
    EXPECT_EQ(lamp->child(1)->get<Sign>()->words, "first");
    EXPECT_EQ(lamp->child(2)->get<Sign>()->words, "second");
}

TEST(SceneFile, ComponentsOfATypeChangeTheTemplatesInOrderAndMoreAreAdded) {
    TestWorld world;
    world.open("two_lamps");
    const auto signs = world.find("Signpost")->getAll<Sign>();
    ASSERT_EQ(signs.size(), 2u);
    EXPECT_EQ(signs[0]->words, "first");
    // The scene changes only the text of the first sign here; what it doesn't mention keeps the
    // template's value.
    EXPECT_TRUE(signs[0]->arrow) << "as in the template";
    EXPECT_EQ(signs[1]->words, "second");
}

TEST(SceneFile, SwitchesOnWhatATemplateHasOffOnlyWhenAllIsRead) {
    TestWorld world;
    world.open("signposts");
    // If the object were switched on as soon as its switch was read, the hook would see the text
    // from before the scene's changes.
    EXPECT_EQ(Sign::wordsAtCreation, "this way");
}

TEST(Templates, MayNameEachOther) {
    TestWorld world;
    world.open("signposts");
    const SceneObject* right = world.find("Post")->get<Sign>()->arrow.get();
    ASSERT_TRUE(right);
    // A template that names another points at that template itself and not at a copy. This is also
    // what lets two of them name each other without copying for ever.
    EXPECT_EQ(right->get<Sign>()->arrow, templates::find("left_sign"));
    EXPECT_EQ(right->get<Sign>()->other, templates::find("left_sign")->get<Sign>());
    EXPECT_EQ(world.log.errors(), Lines{});
}

TEST(Templates, StayWhereTheyAre) {
    TestWorld world;
    SceneObject* post = templates::find("lamp_post");
    // find() hands out the one shared template, so ending or moving it would spoil each later
    // copy. All five attempts leave it as it was.
    post->destroy();
    post->destroyNow();
    post->get<Sign>()->destroy();
    post->setParent(&createObject("Room"));
    createObject("Lamp").setParent(post);
    world.frame(0);
    const Ref<SceneObject> copy = spawn(Ref(templates::find("lamp_post")));
    EXPECT_TRUE(copy->child("Light"));
    EXPECT_TRUE(copy->get<Sign>());
    EXPECT_EQ(world.log.errors().size(), 2u);
}

TEST(SceneFile, EveryMistakeIsOneLineAndTheRestWorks) {
    TestWorld world;
    world.open("faulty");
    // The complaints about objects come first and those about fields after them, even for A.
    // References are therefore looked up when all objects exist, and may name one further down in
    // the file.
    const Lines expected{
        "scenes/faulty.json: A: components: expected a known component's \"type\", found \"Sing\"",
        "scenes/faulty.json: B: position: expected a list of 3 numbers, found \"up\"",
        "scenes/faulty.json: B: layer: expected the name of a layer, found \"Nowhere\"",
        "scenes/faulty.json: B: colour: expected a member of an object, found 1",
        "scenes/faulty.json: B: children: expected a list, found a table",
        "scenes/faulty.json: D: template: expected the name of a template, found \"no_such_thing\"",
        "scenes/faulty.json: expected an object: a table, found 7",
        "scenes/faulty.json: A: Sign.words: expected a text, found 5",
        "scenes/faulty.json: A: Sign.wrods: expected a field of Sign, found \"x\"",
        "scenes/faulty.json: C: Sign.arrow: expected the name of an existing object, found "
        "\"/Nobody\"",
        "scenes/faulty.json: C: Sign.other: expected the name of an existing Sign, found \"/B\"",
    };
    EXPECT_EQ(world.log.errors(), expected);
    // Two broken references in C don't keep its good field from being set.
    EXPECT_EQ(world.find("C")->get<Sign>()->words, "fine");
    EXPECT_TRUE(world.find("D"));
}

TEST(Scenes, AMissingOrBrokenOneLeavesTheRunningOneOpen) {
    TestWorld world;
    world.open("small_room");
    // A missing scene is known to have failed at once, while the result of the broken one is
    // looked at after a frame.
    EXPECT_TRUE(scenes::load("no_such_scene").hasFailed());
    const SceneTask broken = scenes::load("cut_off");
    world.frame(0);
    EXPECT_TRUE(broken.isDone() && broken.hasFailed());
    EXPECT_TRUE(scenes::isOpen("small_room"));
    EXPECT_TRUE(world.find("Room"));
    EXPECT_EQ(world.log.errors().size(), 3u);
}

TEST(Scenes, SingleLoadClosesAllButKeptObjects) {
    TestWorld world;
    world.open("small_room");
    // Asked for on a child, but the whole tree up to its root is kept, as a child can't stay
    // without its parents.
    world.find("Light")->keepAcrossLoads();  // its root stays
    world.find("Room")->setParent(nullptr);
    const Ref<SceneObject> room = world.find("Room"), lamp = world.find("Lamp");
    int loaded = 0;
    scenes::loaded.join(lamp.get(), [&](Scene& scene) {
        ++loaded;
        EXPECT_EQ(scene.name, "faulty");
        // The old scene has already closed when the listeners are called.
        EXPECT_FALSE(room);
        // Leaves the list from inside its own call, so the second load finds nobody and the count
        // stays at 1.
        scenes::loaded.leave(lamp.get());
    });
    world.open("faulty");
    world.open("faulty");
    EXPECT_EQ(loaded, 1);
    EXPECT_TRUE(lamp);
    // The place where kept objects live isn't listed among the open scenes.
    EXPECT_EQ(scenes::open().size(), 1u);
}

TEST(Scenes, ThePlaceOfKeptObjectsIsNoSceneToClose) {
    TestWorld world;
    Sign& sign = world.make<Sign>("Kept");
    sign.object().keepAcrossLoads();
    EXPECT_TRUE(scenes::unload(*sign.object().scene()).hasFailed());
    world.frame(0);
    EXPECT_TRUE(world.find("Kept"));
}

TEST(Scenes, AListenerThatFailsKeepsNobodyFromHearing) {
    TestWorld world;
    const Ref<Sign> clumsy = &world.make<Sign>("Clumsy"), next = &world.make<Sign>("Next");
    // Both have to survive the load, or they would be gone before the listeners are called.
    clumsy->object().keepAcrossLoads();
    next->object().keepAcrossLoads();
    scenes::loaded.join(clumsy.get(), [](Scene&) { throw std::runtime_error("fell"); });
    scenes::loaded.join(next.get(), [&](Scene& scene) { next->words = scene.name; });
    world.open("small_room");
    EXPECT_EQ(next->words, "small_room");
    EXPECT_EQ(world.log.errors(), Lines{"Clumsy (Sign): fell"});
}

class Traveller : public Component {
public:
    bool isStillHere = false;
    void onStep() override {
        scenes::load("small_room");
        // load() changes nothing yet: in the rest of the step the old scene is open and the new
        // one isn't.
        isStillHere = scenes::isOpen("faulty") && !scenes::isOpen("small_room");
        // One request is enough; left on, it would ask again with its next step.
        setEnabled(false);
    }
};
COMPONENT(Traveller, Component)

TEST(Scenes, ALoadAskedForInAHookComesWithTheNextFrameAndStartsLast) {
    TestWorld world;
    world.open("faulty");
    const Traveller& traveller = world.make<Traveller>();
    Sign::created = Sign::started = 0;
    // Joined in the name of an object that closes with the old scene, so this must not be called.
    scenes::loaded.join(&traveller.object(), [](Scene&) { ADD_FAILURE() << "it has gone"; });
    SceneObject& listener = createObject("Listener");
    listener.keepAcrossLoads();
    bool heard = false;
    scenes::loaded.join(&listener, [&](Scene&) {
        heard = true;
        // The listeners come between the two kinds of hooks: the new objects are created but not
        // started.
        EXPECT_GT(Sign::created, 0);
        EXPECT_EQ(Sign::started, 0);
    });
    world.steps(1);
    // Has to be read before the next step, which closes the scene and takes the traveller with it.
    EXPECT_TRUE(traveller.isStillHere);
    world.steps(1);
    EXPECT_TRUE(heard);
    EXPECT_GT(Sign::started, 0);
}

TEST(Scenes, AnObjectGoesWithItsNewParent) {
    TestWorld world;
    world.open("small_room");
    const Scene& second = world.open("faulty", LoadMode::additive);
    SceneObject* lamp = world.find("Lamp");
    lamp->setParent(world.find("D"));
    // The child changes scenes too, so unloading the old scene must not take it along.
    EXPECT_EQ(lamp->child("Light")->scene(), &second);
    scenes::unload("small_room");
    world.frame(0);
    EXPECT_TRUE(world.find("Lamp"));
}

TEST(Scenes, BackgroundLoadsWaitAtNineTenthsAndKeepTheirOrder) {
    TestWorld world;
    // The last argument holds the scene back until allowActivation() is called.
    SceneTask first = scenes::loadInBackground("small_room", LoadMode::additive, false);
    const SceneTask second = scenes::loadInBackground("faulty", LoadMode::additive);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    // The sleep gives the disk time to finish, and still the progress moves only with a frame.
    EXPECT_FLOAT_EQ(first.progress(), 0);  // however fast the disk is: runs repeat exactly
    world.frame(0);
    scenes::load("no_such_scene");  // hurries nobody
    world.frame(0);
    // Everything is read and only the activation is missing, which is what 0.9 stands for. The
    // second load is free to open but waits its turn behind the first.
    EXPECT_FLOAT_EQ(first.progress(), 0.9f);
    EXPECT_FALSE(second.isDone());
    first.allowActivation();
    world.frame(0);
    // A single frame opens both, in the order they were asked for.
    ASSERT_EQ(scenes::open().size(), 2u);
    EXPECT_EQ(scenes::open()[0]->name, "small_room");

    // Bound at call time: the next scene may have the same name.
    scenes::unload("small_room");
    scenes::load("small_room", LoadMode::additive);
    world.frame(0);
    EXPECT_TRUE(scenes::isOpen("small_room"));
    // The first small_room has gone and the new one has come, which with "faulty" makes two. An
    // unload that went by name when it was carried out could have hit the new one.
    EXPECT_EQ(scenes::open().size(), 2u);
}

}  // namespace
