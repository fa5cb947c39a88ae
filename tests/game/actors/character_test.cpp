/*
 * Checks what happens to characters that are hit, burn, drown and die, and what they leave behind.
 * Most tests build a grunt with make, strike him with hit and let steps pass, fifty to a second,
 * before they look at his health, his objects and what his Brain has heard. Templates such as
 * "Soul" or "Coin" are objects in the world themselves, so a count of 2 means that one copy was
 * made. Settings in GameConfig are shared by all tests and must be put back.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "game/actors/bullet.h"
#include "game/actors/burn_debuff.h"
#include "game/actors/corpses/enemy_drop.h"
#include "game/actors/corpses/ragdoll_clone.h"
#include "game/actors/corpses/ragdoll_control.h"
#include "game/actors/damageable_boss.h"
#include "game/actors/hit_back_projectile.h"
#include "game/actors/movement/animator_move.h"
#include "game/actors/poise_control.h"
#include "game/core/game_config.h"
#include "game/core/globals.h"
#include "game/weapons/inventory_item.h"
#include "game/world/objects/drop_soul.h"
#include "tests/game/actors/stand_in.h"
#include "tests/physics/physics_world.h"

using DamageType = Damageable::DamageType;

namespace {

/// Hears what the damage side tells a character's other components.
class Brain : public Component {
public:
    // Counts rather than flags, so that a message that is sent twice is noticed.
    int hits = 0, staggers = 0, deaths = 0;
    void GetHit() { ++hits; }
    void Stagger() { ++staggers; }
    void OnDeath() { ++deaths; }
};
COMPONENT(Brain, Component, CALLS(GetHit, Stagger, OnDeath))

class Character : public testing::Test {
protected:
    // Builds a character that floats where he is put. The Brain is added before the damage side,
    // and maxHealth is set in the callback, ahead of the step that lets the components start. Each
    // call makes brain refer to the newest character.
    template <class T = DamageableCharacter>
    T& make(float health) {
        SceneObject& object = createObject("Grunt");
        object.add<Body>([](Body& body) { body.useGravity = false; });
        object.add<SphereCollider>();
        brain = &object.add<Brain>();
        T& made = object.add<T>([&](T& one) { one.maxHealth = health; });
        world.steps(1);
        return made;
    }
    // Strikes from one unit behind the character and returns whether the hit was accepted.
    static bool hit(Damageable& whom, DamageType type, float dmg = 1, float poise = 0) {
        const Vec3 here = whom.object().position();
        return whom.ReceiveDamage({.damage = dmg,
                                   .poise = poise,
                                   .from = here - axis::forward,
                                   .at = here,
                                   .type = type});
    }
    PhysicsWorld world;
    Ref<Brain> brain;
};

}  // namespace

TEST_F(Character, EachKindOfHitHasItsOwnPause) {
    struct Case {
        DamageType first, second;
        float dmg;
        bool lands;
    };
    // Both hits fall into the same step. A second standard hit of 0.6 is refused after one of 1,
    // but 0.4 is accepted and leaves 10 - 1 - 0.4 = 8.6. Another kind of damage isn't held up by
    // the first one's pause, and a hit of 0 never lands here.
    for (const Case& one : {Case{DamageType::Standard, DamageType::Standard, 0.6f, false},
                            Case{DamageType::Standard, DamageType::Standard, 0.4f, true},
                            Case{DamageType::Standard, DamageType::Explosion, 1, true},
                            Case{DamageType::Explosion, DamageType::Explosion, 1, false},
                            Case{DamageType::Explosion, DamageType::Standard, 1, true},
                            Case{DamageType::FireDot, DamageType::Standard, 1, true},
                            Case{DamageType::Standard, DamageType::Drown, 1, true},
                            Case{DamageType::Standard, DamageType::Standard, 0, false}}) {
        SCOPED_TRACE(testing::Message() << int(one.first) << " then " << int(one.second));
        DamageableCharacter& grunt = make(10);
        EXPECT_TRUE(hit(grunt, one.first));
        EXPECT_EQ(hit(grunt, one.second, one.dmg), one.lands);
        EXPECT_FLOAT_EQ(grunt.currentHealth, one.lands ? 9 - one.dmg : 9);
        world.steps(6);
        EXPECT_TRUE(hit(grunt, one.second)) << "the pause is over";
    }
}

TEST_F(Character, PoiseStaggersOnceAndComesBackAsAWhole) {
    DamageableCharacter& grunt = make(100);
    PoiseControl& poise = grunt.object().add<PoiseControl>([](PoiseControl& control) {
        control.maxPoise = 3;
        control.recoveryDelayTime = 2;
        control.maxInvulTime = 1;
    });
    grunt.poiseControl = &poise;
    const auto hitAfter = [&](int steps) {
        world.steps(steps);
        hit(grunt, DamageType::Standard, 1, 1);
    };
    hitAfter(1);
    hitAfter(50);
    // Two hits have taken 2 of the 3 points. 105 steps are 2.1 seconds, just more than the delay
    // of 2, and then all of it is back at once.
    world.steps(105);
    EXPECT_EQ(poise.currentPoise, 3);
    // The third of these five hits uses up the 3 points and staggers him; the two after it bring
    // no second stagger. All seven hits of the test are still reported as hits.
    for (int i = 0; i < 5; ++i) hitAfter(10);
    EXPECT_EQ(brain->staggers, 1);
    EXPECT_EQ(brain->hits, 7);
}

TEST_F(Character, ACorpseTakesHisPlaceInHisPose) {
    SceneObject& ragdoll = createObject("Ragdoll");
    SceneObject& bone = createObject("Arm", &ragdoll);
    SceneObject& other = createObject("Tail", &ragdoll);
    other.setLocalPosition({0, 0, 7});
    bone.add<Body>([](Body& body) { body.useGravity = false; });
    ragdoll.add<RagdollClone>([&](RagdollClone& clone) { clone.bones = {&bone, &other}; });
    SceneObject& soul = createObject("Soul");
    ragdoll.add<EnemyDrop>([&](EnemyDrop& drop) { drop.soulDropPrefab = &soul; });
    ragdoll.add<RagdollControl>();
    // The template is off while make runs its step, so that its own components don't begin to
    // count down.
    ragdoll.setOn(false);
    SceneObject& cast = createObject("Cast");
    ragdoll.setParent(&cast);

    DamageableCharacter& grunt = make(1);
    grunt.object().setPose({5, 0, 0}, turnAbout(axis::up, 90));
    // The arm hangs under "Hips" here but directly under the root in the ragdoll, so the two can
    // only be matched by name. The turn about the upright axis leaves its offset as it is, which
    // puts it at (5, 2, 0).
    createObject("Arm", &createObject("Hips", &grunt.object())).setLocalPosition({0, 2, 0});
    grunt.ragDollPrefab = &ragdoll;
    ragdoll.setOn(true);
    const Ref<DamageableCharacter> dead = &grunt;
    EXPECT_TRUE(hit(grunt, DamageType::Standard));
    EXPECT_EQ(brain->deaths, 1);
    const Ref<SceneObject> corpse = grunt.corpseTransform;
    ASSERT_TRUE(corpse);
    const SceneObject* arm = corpse->child("Arm");
    EXPECT_NEAR(distance(arm->position(), {5, 2, 0}), 0, 1e-4f);
    EXPECT_EQ(corpse->child("Tail")->localPosition(), Vec3(0, 0, 7)) << "the grunt has none";
    EXPECT_GT(arm->get<Body>()->velocity().y, 0);
    // Off again before time passes: from here on only the copy may drop a soul and vanish.
    ragdoll.setOn(false);
    world.steps(1);
    EXPECT_FALSE(dead);

    // With the step above these make 116, or 2.32 seconds, too early for the soul. Ten more reach
    // 2.52 seconds.
    world.steps(115);
    EXPECT_EQ(world.findAll("Soul").size(), 1u);
    world.steps(10);
    EXPECT_EQ(world.findAll("Soul").size(), 2u) << "after 2.4 seconds";
    EXPECT_TRUE(corpse);
    world.steps(30);
    EXPECT_FALSE(corpse);
}

TEST_F(Character, WhoDrownsLeavesTheSoulOfHisCorpse) {
    SceneObject &corpse = createObject("Corpse"), &soul = createObject("Soul");
    // The drop component sits on a child, so it has to be searched for below the root of the
    // corpse, too.
    createObject("Hips", &corpse).add<EnemyDrop>([&](EnemyDrop& drop) {
        drop.soulDropPrefab = &soul;
    });
    DamageableCharacter& grunt = make(1);
    grunt.ragDollPrefab = &corpse;
    hit(grunt, DamageType::Drown);
    world.steps(200);
    EXPECT_EQ(world.findAll("Soul").size(), 2u);
    // Only the template is there: he has sunk without a copy of it being made.
    EXPECT_EQ(world.findAll("Corpse").size(), 1u);
}

TEST_F(Character, ACorpseThatStaysLiesStillAndLosesWhatOutlivesIt) {
    SceneObject& corpse = createObject("Corpse", &createObject("Room"));
    SceneObject& mask = createObject("Mask", &corpse);
    SceneObject& bone = createObject("Bone", &corpse);
    bone.add<Body>([](Body& body) { body.useGravity = false; });
    corpse.add<RagdollControl>([&](RagdollControl& control) {
        control.survivingObjects = {&mask};
        control.destroyOnDissolve = false;
    });
    // 155 steps are 3.1 seconds. The mask has moved up to the room by then, while the bone keeps
    // its body until the corpse has come to rest, at the latest after 305 steps.
    world.steps(155);
    EXPECT_EQ(mask.parent(), corpse.parent()) << "after its three seconds";
    EXPECT_TRUE(bone.get<Body>());
    world.steps(150);
    EXPECT_FALSE(bone.get<Body>());
}

TEST_F(Character, WithoutACorpseHeLiesThereHimselfAndLosesNothingTwice) {
    SceneObject& coin = createObject("Coin");
    DamageableCharacter& grunt = make(1);
    // A second Brain serves as something to switch off. The member brain still refers to the
    // grunt's own, so the deaths are counted there.
    Brain& legs = createObject("Legs", &grunt.object()).add<Brain>();
    grunt.decativateOnDeath = {&legs};
    grunt.dropPrefab = &coin;
    hit(grunt, DamageType::Standard);
    for (int i = 0; i < 3; ++i) {
        world.steps(10);
        hit(grunt, DamageType::FireDot, 0.3f);  // he still burns
    }
    grunt.DieWithRagDoll();  // and falls out of the level
    EXPECT_EQ(brain->deaths, 1);
    EXPECT_EQ(world.findAll("Coin").size(), 2u);
    EXPECT_FALSE(legs.isEnabled());
    EXPECT_EQ(grunt.object().layer(), layers::find("Corpses")) << "he is in nobody's way";
}

TEST_F(Character, BleedsOnlyWhereThePlayerWantsToSeeIt) {
    SceneObject& blood = createObject("Blood");
    DamageableCharacter& grunt = make(10);
    grunt.bloodVoumePrefab = &blood;
    for (const bool allowed : {true, false}) {
        GameConfig::gameConfig.blood = allowed;
        // Lets the pause after the previous hit run out; otherwise the second hit would be refused
        // and the missing blood would prove nothing.
        world.steps(10);
        hit(grunt, DamageType::Standard);
        EXPECT_EQ(world.findAll("Blood").size(), 2u);
    }
    GameConfig::gameConfig.blood = true;
}

TEST_F(Character, WhatHurtsWhoStandsInItDoesSoTenTimesASecond) {
    DamageableCharacter& grunt = make(100);
    grunt.maxInvulTime = 5;
    for (int i = 0; i < 50; ++i) {
        // Clears the ordinary pause before each hit, which would last 5 seconds here. What is left
        // is the laser's own limit: about 10 of the 50 hits in this second count, each for 1.
        grunt.RemoveInvul();
        hit(grunt, DamageType::Laser);
        world.steps(1);
    }
    EXPECT_NEAR(grunt.currentHealth, 90, 2);
}

TEST_F(Character, WhoDrownsSinksAndLeavesNoCorpse) {
    DamageableCharacter& grunt = make(1);
    grunt.ragDollPrefab = &createObject("Ragdoll");
    const Ref<SceneObject> object = &grunt.object();
    EXPECT_TRUE(hit(grunt, DamageType::Drown));
    EXPECT_FALSE(grunt.corpseTransform);
    world.steps(100);
    EXPECT_NEAR(object->position().y, -2.5f, 0.05f) << "2 units a second, easing to 1";
    // 395 steps are 7.9 seconds, and ten more make 8.1, so he is removed after about eight.
    world.steps(295);
    EXPECT_TRUE(object);
    world.steps(10);
    EXPECT_FALSE(object);
}

TEST_F(Character, FlashesAndIsHimselfAgain) {
    Globals& globals = world.make<Globals>("Manager");
    globals.whiteFlashMaterial = Material::make("standard");
    for (const bool allowed : {true, false}) {
        GameConfig::gameConfig.flashing = allowed;
        DamageableCharacter& grunt = make(10);
        MeshRenderer& body = grunt.object().add<MeshRenderer>();
        const Material own = Material::make("standard");
        body.setMaterial(own);
        grunt.mesh = {&body};
        // With flashing allowed he must now wear a material that is neither his own nor the shared
        // one. A copy is needed, because changing the shared one would change everybody who wears
        // it.
        hit(grunt, DamageType::Standard);
        EXPECT_EQ(body.materials[0] == own, !allowed);
        EXPECT_FALSE(globals.whiteFlashMaterial == body.materials[0]) << "others wear it, too";
        // A second flash begins while the first is on. If it took the present material for his
        // own, he would stay white afterwards.
        hit(grunt, DamageType::Explosion);  // within the flash
        world.steps(20);
        EXPECT_EQ(body.materials[0], own);
        // Two hits of 1 have taken 0.2 of his 10 points, which makes 0.2 + 0.05 = 0.25.
        EXPECT_NEAR(body.properties.number("_Cracked"), 0.2f + 0.25f * 0.2f, 0.03f);
    }
    GameConfig::gameConfig.flashing = true;
}

TEST_F(Character, ABossIsOnlyHurtWhileHisComponentIsOn) {
    DamageableBoss& boss = make<DamageableBoss>(2);
    boss.setEnabled(false);
    EXPECT_FALSE(hit(boss, DamageType::Standard));
    boss.setEnabled(true);
    // An ordinary character would refuse the second explosion in the same step. The boss accepts
    // all four, also those after his 2 points are gone, and still dies only once.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(hit(boss, DamageType::Explosion, 2));
    EXPECT_EQ(brain->deaths, 1);
}

TEST_F(Character, FireHurtsUntilItSmokesAlsoWithoutItsTarget) {
    DamageableCharacter& grunt = make(100);
    BurnDebuff& burn = createObject("Fire", &grunt.object()).add<BurnDebuff>([](BurnDebuff& fire) {
        fire.damage = 1;
        fire.tickTime = 0.6f;
    });
    burn.Init(grunt);
    world.steps(300);
    // Ticks come at 0.6, 1.2 and so on up to 3.6 seconds, six in all. The seventh would come at
    // 4.2, when the fire only smokes.
    EXPECT_EQ(grunt.currentHealth, 94) << "in the first 4 of its 5 seconds";
    EXPECT_EQ(brain->hits, 0);
    EXPECT_FALSE(grunt.IsInvul());

    burn.Init(grunt);
    // Taken out of the grunt first, so that the fire isn't destroyed with him and has to go on
    // without its target.
    burn.object().setParent(nullptr);
    grunt.object().destroy();
    world.steps(100);
    EXPECT_FALSE(burn.stopped);
    world.steps(250);
    EXPECT_TRUE(burn.stopped);
}

TEST_F(Character, HisClipsCarryHimUpStepsButNotIntoWallsOrOthers) {
    world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
    // The box is centred at height 0 and twice as high as the number given, so it rises by that
    // number: 0.3 is a step, 3 a wall. Its near side is at 1.2 - 0.5 = 0.7. Layers besides the
    // solid ones stop him, too, but a trigger doesn't.
    const struct {
        const char* layer;
        float height;
        bool isTrigger, letsHim;
    } cases[] = {{"World", 0.3f, false, true},      {"World", 3, false, false},
                 {"World", 3, true, true},          {"Enemy", 3, false, false},
                 {"EnemyBlocker", 3, false, false}, {"NoArrows", 3, false, false}};
    for (const auto& one : cases) {
        SceneObject& grunt = createObject("Grunt");
        grunt.add<Body>().isKinematic = true;
        auto& feet = createObject("Model", &grunt).add<AnimatorMove>();
        SceneObject& thing = world.box("Thing", {0, 0, 1.2f}, {1, 2 * one.height, 1});
        thing.setLayer(one.layer);
        thing.get<BoxCollider>()->isTrigger = one.isTrigger;
        world.steps(1);
        // Called by hand in place of a playing clip, with a movement of 0.1 forward. Whether he
        // moved at all is the answer.
        feet.onRootMotion({0, 0, 0.1f}, noTurn);
        EXPECT_EQ(grunt.position().z > 0, one.letsHim) << &one - cases;
        // Removed at once, so that the next case doesn't find this box or this grunt in the way.
        thing.destroyNow();
        grunt.destroyNow();
    }
}

// --- What the dead leave

TEST(EnemyDrop, LeavesAtMostOneItemByItsChance) {
    TestWorld world;
    ItemDatabase& items = createObject("Items").add<ItemDatabase>();
    for (const char* id : {"rare", "common"}) {
        SceneObject& prefab = createObject(text::join("A ", id));
        createObject(id, &items.object()).add<InventoryItem>([&](InventoryItem& item) {
            item.id = id;
            item.prefab = &prefab;
        });
    }
    items.data =
        items.object().getAllInChildren<InventoryItem>().empty()
            ? items.data
            : std::vector<Ref<InventoryItem>>{items.object().child(0)->get<InventoryItem>(),
                                              items.object().child(1)->get<InventoryItem>()};
    EnemyDrop& drop = world.make<EnemyDrop>();
    drop.drops = {{"rare", 0.2f}, {"common", 0.3f}};
    constexpr int deaths = 2000;
    for (int i = 0; i < deaths; ++i) drop.OnDeath();
    // The template bears the same name as its copies and is taken off the count.
    const auto share = [&](const char* name) {
        return float(world.findAll(name).size() - 1) / deaths;
    };
    EXPECT_NEAR(share("A rare"), 0.2f, 0.03f);
    // Both chances are shares of all deaths. If the second were only rolled after the first had
    // failed, "common" would come to 0.8 * 0.3 = 0.24, outside the tolerance.
    EXPECT_NEAR(share("A common"), 0.3f, 0.03f);

    drop.drops = {{"nonsense", 1}};
    // Clears the log, so that the one error counted below can only come from the unknown id.
    world.log.forget();
    drop.OnDeath();
    EXPECT_EQ(world.log.errors().size(), 1u);
}

TEST(DropSoul, FliesToThePlayerWhoComesNear) {
    TestWorld world;
    SceneObject& player = makePlayer().object();
    player.setPosition({4, 0, 0});
    const Ref<DropSoul> soul = &world.make<DropSoul>("Soul");
    world.steps(50);
    EXPECT_EQ(soul->object().position(), Vec3(0));
    player.setPosition({2, 0, 0});
    world.steps(30);
    // The player goes far away while the soul is flying. Once it has started, distance no longer
    // holds it back, and it ends one unit above his position.
    player.setPosition({20, 0, 0});
    world.steps(25);
    EXPECT_NEAR(distance(soul->object().position(), {20, 1, 0}), 0, 1e-3f);
    world.steps(25);
    EXPECT_FALSE(soul);
}

TEST_F(Character, ASoulInWaterOrADeepPitComesToWhoStandsAtTheEdge) {
    world.make<Globals>("Manager").solidLayers = LayerMask::of({"World"});
    makePlayer();
    // Lays a flat slab of 4 by 4 around x = 9. The first soul is above water with ground half a
    // unit below the surface; the second, at x = 4, has no slab under it.
    const auto lay = [&](const char* layer, float height) {
        SceneObject& object = createObject(layer);
        object.setLayer(layer);
        object.setPosition({9, height, 0});
        object.add<BoxCollider>([](BoxCollider& box) { box.size = {4, 0.2f, 4}; });
    };
    lay("World", -1.5f);
    lay("Water", -1);
    for (const Vec3& place : {Vec3(9, 0, 0), Vec3(4, -20, 0)}) {
        const Ref<DropSoul> soul = &world.make<DropSoul>(
            "Soul", [&](DropSoul& made) { made.object().setPosition(place); });
        world.steps(100);
        EXPECT_FALSE(soul) << place.y;
    }
}

// --- Shots that come back

TEST_F(Character, AShotIsStruckBackOnce) {
    SceneObject& object = world.ball("Shot", {0, 1, 0});
    Body& body = giveBody(object);
    body.useGravity = false;
    Bullet& bullet = object.add<Bullet>();
    HitBackProjectile& back = object.add<HitBackProjectile>();
    makePlayer();
    world.steps(1);
    // The shot has to be flying before it is struck, and the step above lets its components start
    // first.
    bullet.ChangeDirection(axis::forward, 1);
    EXPECT_EQ(body.velocity(), axis::forward * 20.0f);
    EXPECT_TRUE(hit(back, DamageType::Standard, 3));
    // The second blow comes in the same step, before the component is gone, so it must refuse by
    // itself.
    EXPECT_FALSE(hit(back, DamageType::Standard, 3));
    EXPECT_EQ(bullet.damage, 6);
    EXPECT_EQ(object.layer(), layers::find("PlayerBullets"));
    world.steps(1);
    EXPECT_EQ(object.get<HitBackProjectile>(), nullptr);
}
