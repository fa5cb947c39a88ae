/*
 * Plays the hero through scripted input in a physics world and checks where he gets to, what state
 * he reports and what happens to those around him. A test sets the stick or taps an action on
 * `hands`, lets `world` run, and compares places read before and after. Input stays as it was set
 * until it is changed, so a stick left over from one phase still moves him in the next. Where the
 * frame rate matters, `world.frame` gets 1/rate seconds; elsewhere `world.steps` counts fixed
 * steps. Objects made in one phase stay for the later ones unless they are destroyed.
 */
#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/ice_controller.h"
#include "game/actors/movement/moving_platform.h"
#include "game/actors/player/charge_dash_power.h"
#include "game/actors/player/foot_step_detector.h"
#include "game/actors/player/point_of_interest.h"
#include "game/core/globals.h"
#include "game/enemies/accessories/ai_statue.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/rooms/environment_mesh_control.h"
#include "game/weapons/inventory.h"
#include "game/weapons/melee/weapon_control.h"
#include "tests/game/actors/player_level.h"

namespace {

/// The hero as he is in every level, on a wide floor, with a pad in the player's hands.
class PlayerMoves : public PlayerLevel {
protected:
    PlayerMoves() {
        player->SetPosition({50, 0, 50});
        world.steps(20);
    }
    // By value, so that a place kept as a start doesn't change while he moves on.
    Vec3 place() const { return player->object().position(); }
};

/// Goes to and fro, up and down.
class Ferry : public Component {
public:
    // It is the reach as well: the offset is way * sin(time), so {4, 0, 0} swings 4 units to
    // either side of the start and passes it at 4 units a second.
    Vec3 way{0};  // units a second, in the middle of it
    // If true, the Body is asked to move there, so the object needs one; if false, the object is
    // simply put there.
    bool travels = false;
    // The middle of the swing is where the object is at this moment, so it has to be placed before
    // it gets its Ferry.
    void onCreate() override { start = object().position(); }
    void onStep() override {
        // Time counts from 0, and sin(0) is 0, so the motion sets out from the start without a
        // jump.
        time += Clock::stepTime;
        const Vec3 place = start + way * std::sin(time);
        travels ? object().get<Body>()->moveTo(place) : object().setPosition(place);
    }

private:
    Vec3 start{0};
    float time = 0;
};
COMPONENT(Ferry, Component)

}  // namespace

// Each rate gets one second with the stick held and one with it released, as rate frames of 1/rate
// seconds. He walks toward +z, yet the heading expected is 180: the forward of his root points
// away from where he looks, which later tests that turn him rely on too.
TEST_F(PlayerMoves, GoesWhereTheStickPointsAtAnyFrameRate) {
    for (const int rate : {20, 60, 144}) {
        const Vec3 start = place();
        hands.setStick(Stick::left, {0, 1});
        for (int i = 0; i < rate; ++i) world.frame(1.0 / rate);
        const Vec3 way = place() - start;
        EXPECT_NEAR(way.z, 6.5f, 0.5f) << rate;
        EXPECT_NEAR(way.x, 0, 0.1f) << rate;
        EXPECT_NEAR(way.y, 0, 0.05f) << rate;
        EXPECT_NEAR(angleDifference(heading(player->object().forward()), 180), 0, 5);

        hands.setStick(Stick::left, {0, 0});
        const Vec3 letGo = place();
        for (int i = 0; i < rate; ++i) world.frame(1.0 / rate);
        EXPECT_LT(distance(place(), letGo), 1) << rate;
        EXPECT_LT(distance(CameraMovementControl::instance->GetFocusPos(), place()), 1.4f)
            << "a little ahead of him";
    }
}

TEST_F(PlayerMoves, GetsOutOfACornerIntoWhichHeRolled) {
    // A pillar stands before a corner of two walls, and leaves gaps that are narrower than he is.
    constexpr float gap = 0.66f, pillar = 1;
    block("North", {50, 1, 51}, {12, 4, 1});
    block("East", {51, 1, 50}, {1, 4, 12});
    SceneObject& post = createObject("Post");
    post.setLayer("World");
    post.add<CapsuleCollider>([](CapsuleCollider& c) { c.radius = pillar / 2, c.height = 4; });
    const Vec3 corner{50.5f, 0, 50.5f};
    // The surface of the post is 0.66 from either wall, and he is 0.8 wide with his radius of 0.4.
    // So he can't leave at his full width.
    post.setPosition(corner - Vec3(gap + pillar / 2, 0, gap + pillar / 2));
    // Here he fits: 0.45 from both walls, and about 1.0 from the middle of the post, whose radius
    // is 0.5.
    const Vec3 inside = corner - Vec3(0.45f, 0, 0.45f);

    // The ways lead along either wall, first straight and then pressing a little against the wall
    // beside him.
    for (const int rate : {20, 60, 144})
        for (const Vec2& way : {Vec2(-1, 0), Vec2(0, -1), Vec2(-1, 0.3f), Vec2(0.3f, -1)}) {
            SCOPED_TRACE(text::join(rate, " frames a second, ", way.x, " ", way.y));
            player->SetPosition(inside);
            world.steps(10);
            hands.setStick(Stick::left, way);
            for (int i = 0; i < 3 * rate; ++i) world.frame(1.0 / rate);
            hands.setStick(Stick::left, {0, 0});
            // The far side of the post is 1.21 units from where he began, so at 1.5 on the
            // straight way he has passed it and isn't just stuck in the gap.
            EXPECT_GT(distance(place(), inside), 1.5f);
            // A radius that stayed smaller would make the next passes easier than they should be,
            // and let him through gaps elsewhere.
            EXPECT_EQ(player->object().get<SphereCollider>()->radius, 0.4f) << "as wide as before";
        }

    // So does a ram that has come to rest there.
    post.add<Body>([](Body& ram) {
        // The post now has a mass, but as it is frozen in every way it still can't be pushed
        // aside.
        ram.mass = 4000;
        ram.useGravity = false;
        ram.frozen = Frozen::all;
    });
    player->SetPosition(inside);
    hands.setStick(Stick::left, {-1, 0});
    world.steps(150);
    EXPECT_GT(distance(place(), inside), 1.5f);

    // From outside it is a gap like any other.
    player->SetPosition(inside - Vec3(2.5f, 0, 0));
    hands.setStick(Stick::left, {1, 0});
    world.steps(150);
    // He comes from 2.5 units away. More than 1 left means that he was stopped about where the
    // post stands, and that the way out doesn't serve as a way in.
    EXPECT_GT(distance(place(), inside), 1);
}

TEST_F(PlayerMoves, GetsOutOfACornerPastAGiantWhoWalksIntoHim) {
    block("North", {50, 1, 51}, {12, 4, 1});
    block("East", {51, 1, 50}, {1, 4, 12});
    SceneObject& giant = createObject("Giant");
    giant.setLayer("Enemy");
    CharacterBody& body = giant.add<CharacterBody>([](CharacterBody& b) { b.mass = 200; });
    giant.add<CapsuleCollider>([](CapsuleCollider& c) { c.radius = 1.8f, c.height = 4.4f; });
    const Vec3 inside{50.05f, 0, 50.05f};
    // Turns the giant toward him before each frame, level and at 4 units a second, so that the
    // pressure goes on after contact has slowed the body.
    const auto press = [&](float seconds, int rate) {
        for (int i = 0; float(i) < seconds * float(rate); ++i) {
            body.setVelocity(unit(flat(place() - giant.position())) * 4.0f);
            world.frame(1.0 / rate);
        }
    };

    for (const int rate : {20, 60, 144})
        for (const Vec2& way : {Vec2(-1, 0), Vec2(0, -1)}) {
            SCOPED_TRACE(text::join(rate, " frames a second, ", way.x, " ", way.y));
            player->SetPosition(inside);
            // The middles are about 2.55 apart and the radii add up to 2.2, so they start without
            // touching. Half the height of 4.4 puts the giant's feet on the floor.
            giant.setPosition(inside + Vec3(-1.8f, 2.2f, -1.8f));
            hands.setStick(Stick::left, {0, 0});
            // The giant closes in for a second while the stick rests; he has to stay in the corner
            // before his own way out is tried.
            press(1, rate);
            EXPECT_LT(distance(place(), inside), 0.3f) << "held so far";
            hands.setStick(Stick::left, way);
            press(2, rate);
            EXPECT_GT(distance(place(), inside), 1.5f);
            // A changed mass may help him past the giant, but it must not outlast the squeeze.
            EXPECT_EQ(player->object().get<Body>()->mass, 1) << "as light as before";
        }

    // Pressed far into the walls, he is as if in a tight corner.
    const Vec3 inWalls{50.22f, 0, 50.22f};
    // The stick still points to {0, -1} from the last pass above, and that is his way out here.
    for (const int rate : {20, 60, 144}) {
        giant.setPosition(inWalls + Vec3(-1.6f, 2.2f, -1.6f));
        for (int i = 0; i < rate; ++i) {
            // Put back before each frame, or the walls would push him out. Their faces are at
            // 50.5, only 0.28 from his middle, so he is 0.12 deep in both. The press that follows
            // lasts a single frame.
            player->object().setPosition(inWalls);
            press(1 / float(rate), rate);
        }
        press(2, rate);
        EXPECT_GT(distance(place(), inWalls), 1.5f) << rate << " frames a second";
    }
    hands.setStick(Stick::left, {0, 0});
}

TEST_F(PlayerMoves, PushesALivingStatueOutOfADoorway) {
    // It is stone as long as he looks there, and nothing hurts it.
    block("North", {50, 1, 54.6f}, {1, 4, 8});
    // The walls end at z = 50.6 and 49.4, which leaves a doorway of 1.2 for his width of 0.8:
    // there is no room to pass beside the statue.
    block("South", {50, 1, 45.4f}, {1, 4, 8});
    for (const int rate : {20, 60, 144}) {
        SCOPED_TRACE(rate);
        const auto walk = [&](float seconds) {
            for (int i = 0; float(i) < seconds * float(rate); ++i) world.frame(1.0 / rate);
        };
        player->SetPosition({52, 0, 50});
        hands.setStick(Stick::left, {-1, 0});
        // He has to be looking toward the doorway before the statue appears in it, for it is stone
        // only under his eyes.
        walk(0.1f);
        const Ref<SceneObject> statue = spawn(templates::find("enemies/statue"), {50, 0, 50});
        walk(0.3f);
        EXPECT_TRUE(statue->get<AI_Statue>()->frozen);
        // He has had 0.4 seconds for the 2 units to the doorway, so he has about reached it. It
        // takes longer pushing to move the statue.
        EXPECT_NEAR(statue->position().x, 50, 0.05f) << "it doesn't yield to who just runs into it";
        walk(3);
        EXPECT_LT(place().x, 48);
        hands.setStick(Stick::left, {0, 0});
        // The next rate puts a new statue in the same place, so this one has to be gone by then.
        statue->destroy();
        world.steps(2);
    }

    // It would hang in the air beyond an edge.
    createObject("Globals").add<Globals>([](Globals& globals) {
        // Both masks name the layer that block() gives to its objects, so the ground and the
        // terrace count.
        globals.solidLayers = globals.floorLayers = LayerMask::of({"World"});
    });
    block("Terrace", {80, 4.5f, 50}, {6, 1, 6});
    player->SetPosition({80, 5, 50});
    hands.setStick(Stick::left, {-1, 0});
    world.steps(5);
    const Ref<SceneObject> statue = spawn(templates::find("enemies/statue"), {78.5f, 5, 50});
    world.steps(150);
    // The terrace reaches from x = 77 to 83 and the statue starts 1.5 from its edge. However long
    // he pushes, its middle has to stay above the floor.
    EXPECT_GT(statue->position().x, 77);
    hands.setStick(Stick::left, {0, 0});
}

// Measures the pose that is drawn, not the body. At 144 frames a second he should cover about
// 0.045 units in each; a pose that changed only with the physics steps would stand still in some
// frames and leap in others.
TEST_F(PlayerMoves, IsSeenToGoEvenlyBetweenTheSteps) {
    hands.setStick(Stick::left, {0.3f, 1});
    for (int i = 0; i < 200; ++i) world.frame(1.0 / 144);
    Vec3 before = physics::drawnPose(player->object()).position;
    float least = 1, most = 0;
    for (int i = 0; i < 60; ++i) {
        world.frame(1.0 / 144);
        const Vec3 now = physics::drawnPose(player->object()).position;
        // std::exchange hands over the previous place and keeps the new one for the next frame.
        const float moved = distance(now, std::exchange(before, now));
        least = std::min(least, moved);
        most = std::max(most, moved);
    }
    // Strictly less, so it also fails if he doesn't move at all and both are 0.
    EXPECT_LT(most, 1.2f * least);
}

TEST_F(PlayerMoves, RollsFartherThanHeWalksAndNotThroughWalls) {
    hands.setStick(Stick::left, {1, 0});
    world.steps(5);
    const Vec3 start = place();
    hands.tap("Dodge");
    world.steps(2);
    EXPECT_TRUE(player->IsDashing());
    // With the two above that makes 25 steps, in which the roll has to cover its 5 units and end.
    world.steps(23);
    EXPECT_GT(place().x - start.x, 5);
    EXPECT_FALSE(player->IsDashing());

    // The near face is 2.5 units ahead, less than one roll covers, so each of the five would carry
    // him into or through it if nothing stopped him.
    block("Wall", {place().x + 3, 2, 50}, {1, 4, 20});
    for (int i = 0; i < 5; ++i) {
        hands.tap("Dodge");
        world.steps(40);
    }
    EXPECT_LT(place().x, world.find("Wall")->position().x - 0.5f);
    EXPECT_NEAR(place().y, 0, 0.05f);
}

TEST_F(PlayerMoves, FliesOutOfAChargedDashUntilItIsSpent) {
    auto& dash = *player->object().get<ChargeDashPower>();
    // Measures 25 steps along z after a release with so many charges. The stick is held all the
    // while, so without a dash the result is his walking distance.
    const auto wayAfter = [&](int charged) {
        hands.setStick(Stick::left, {0, 1});
        world.steps(3);
        const Vec3 start = place();
        for (int i = 0; i < charged; ++i) dash.Charge();
        dash.Release();
        world.steps(25);
        hands.setStick(Stick::left, {0, 0});
        return place().z - start.z;
    };
    const float walked = wayAfter(10);
    // Ten charges fall short of a dash, which makes `walked` the measure for the others; thirteen
    // are enough.
    EXPECT_FALSE(dash.IsDashing()) << "too little";
    EXPECT_GT(wayAfter(13), 2 * walked);
    EXPECT_TRUE(dash.IsDashing());
    world.steps(100);
    EXPECT_FALSE(dash.IsDashing());
    // A release without any charge must start nothing, and the dash before must not have left him
    // faster or slower.
    EXPECT_NEAR(wayAfter(0), walked, 0.3f) << "as fast as before";
}

TEST_F(PlayerMoves, RollsAreSafeOnlyAtTheirStartAndGetBetterForMoney) {
    // Strikes him so many steps after the start of a roll. Healing and the long wait come first so
    // that neither wounds nor the effects of the previous call decide the result; 3 counts as full
    // health.
    const auto isHurtAfter = [&](int steps) {
        player->HealToFull();
        world.steps(100);
        hands.tap("Dodge");
        world.steps(steps);
        player->object().get<DamageableCharacter>()->ReceiveDamage(
            {.poise = 0, .from = place() - axis::forward, .at = place(), .force = 0});
        return player->GetHealth() < 3;
    };
    EXPECT_FALSE(isHurtAfter(5));
    EXPECT_TRUE(isHurtAfter(22));
    world.steps(200);

    const auto roll = [&] {
        const Vec3 start = place();
        hands.tap("Dodge");
        world.steps(60);
        return distance(place(), start);
    };
    const float before = roll();
    // The item alone isn't relied on: CheckUpgrades is called before the roll is measured again.
    Inventory::instance->AddItem("upgrade_roll", 1);
    player->CheckUpgrades();
    EXPECT_GT(roll(), before + 1);
}

TEST_F(PlayerMoves, OneBlowHurtsOnceWhoStandsBeforeHim) {
    // A short walk turns him toward +z, and thus toward `ahead`. Then he is set back, since the
    // targets are placed from `home`.
    hands.setStick(Stick::left, {0, 1});
    world.steps(10);
    hands.setStick(Stick::left, {0, 0});
    world.steps(20);
    player->SetPosition(home);
    const DamageableCharacter &ahead = target({0, 0, 1.8f}), &behind = target({0, 0, -2.5f});
    world.steps(2);
    hands.tap("Attack");
    world.steps(60);
    // One hit takes 4 of the 100. If the same blow counted twice, 92 would be left.
    EXPECT_EQ(ahead.currentHealth, 96);
    EXPECT_EQ(behind.currentHealth, 100);
}

TEST_F(PlayerMoves, StaysOnTheGroundDownhillAndOverEdges) {
    SceneObject& ramp = block("Ramp", {50, 0, 70}, {10, 1, 30});
    ramp.setRotation(turnAbout(axis::right, -20));
    // Half the ramp is 15 long and tilted by 20 degrees, so its end is 15 * sin(20) = 5.13 higher
    // and 14.1 farther, at z = 84.1. The top begins at z = 84 and at the same height, so the two
    // join.
    block("Top", {50, 5.13f, 94}, {10, 1, 20});
    player->SetPosition({50, 6, 88});
    world.steps(50);
    const float high = place().y;
    hands.setStick(Stick::left, {0, -1});
    for (int i = 0; i < 120; ++i) {
        // A roll on the way, as its speed could lift him off more easily than walking.
        if (i == 70) hands.tap("Dodge");
        world.steps(1);
        // Asked after each step, because a short hop would be over by the end.
        ASSERT_TRUE(player->IsOnGround()) << place().z;
    }
    EXPECT_LT(place().y, high - 2);
    EXPECT_LT(place().z, 73);

    // Its top is at 0.15 and it ends at z = 45. The stick still points to -z, so he walks off it
    // and has to come down to the floor.
    block("Kerb", {70, -0.35f, 50}, {10, 1, 10});
    player->SetPosition({70, 0.15f, 47});
    world.steps(60);
    EXPECT_NEAR(place().y, 0, 0.02f);
}

TEST_F(PlayerMoves, GoesOnOverKerbsUpAndDown) {
    for (const float height : {0.2f, 0.3f}) {
        // The block is 1 high, so its top is at `height`. It reaches from z = 47 to 53, and he
        // crosses it from 44.
        SceneObject& kerb = block("Kerb", {80, height - 0.5f, 50}, {6, 1, 6});
        player->SetPosition({80, 0, 44});
        world.steps(30);
        hands.setStick(Stick::left, {0, 1});
        world.steps(15);
        // More than his pace of about 6.5, so the first step measured replaces it.
        float slowest = 7;
        for (int i = 0; i < 60; ++i) {
            const Vec3 before = place();
            world.steps(1);
            slowest = std::min(slowest, (place().z - before.z) / Clock::stepTime);
        }
        EXPECT_GT(place().z, 53.5f);
        EXPECT_GT(slowest, 3) << height;
        hands.setStick(Stick::left, {0, 0});
        world.steps(20);
        // The higher kerb comes to the same place and must not overlap this one.
        kerb.destroy();
    }
}

TEST_F(PlayerMoves, StaysWhereHeStandsHalfOverAnEdge) {
    block("Tower", {80, 2, 50}, {4, 4, 4});
    // The tower ends at z = 52, so his middle is already 0.1 beyond it and only part of his width
    // of 0.8 is supported. Over 250 steps even a slow creep would show.
    player->SetPosition({80, 4.02f, 52.1f});
    world.steps(20);
    const Vec3 start = place();
    world.steps(250);
    EXPECT_LT(distance(place(), start), 0.02f);

    player->SetPosition({80, 4.02f, 50});
    player->SetForward(-axis::forward);
    // He is 2 units from the edge and looks toward it. A blow carries him about 1.23, so four
    // would take him nearly 5 and over it. Getting past z = 51 shows that they did carry him.
    for (int i = 0; i < 4; ++i) {
        hands.tap("Attack");
        world.steps(25);
    }
    EXPECT_GT(place().z, 51);
    EXPECT_NEAR(place().y, 4, 0.05f) << "no blow carries him over it";
}

TEST_F(PlayerMoves, StandsOnNothingThatIsAboveHisKnees) {
    block("Thin", home + Vec3(0, 5.8f, 0), {2, 0.4f, 2});
    // The slab ends at x = 51 and he is at 51.3, so with his radius of 0.4 he overlaps its edge.
    // Its top, at 6, is 0.9 above his feet.
    player->SetPosition(home + Vec3(1.3f, 5.1f, 0));
    // A single step, so that he is judged while still beside the slab and not after falling past
    // it.
    world.steps(1);
    EXPECT_FALSE(player->IsOnGround()) << "the edge of a floor beside him";
    world.steps(80);
    EXPECT_LT(place().y, 0.1f);
}

TEST_F(PlayerMoves, SlidesOnIceUnlessHeRolls) {
    world.make<EnvironmentMeshControl>("Level", [](EnvironmentMeshControl& level) {
        level.materials = {{Material::find("stone"), "Ice", "Ice"}};
    });
    block("stone", {50, 0.1f, 150}, {60, 0.2f, 60});
    // Walks for 50 steps, lets go of the stick, and returns how far he still glides along z in the
    // next 50.
    const auto wayAfter = [&](Vec3 from) {
        player->SetPosition(from);
        hands.setStick(Stick::left, {0, 1});
        world.steps(50);
        hands.setStick(Stick::left, {0, 0});
        const Vec3 letGo = place();
        world.steps(50);
        return place().z - letGo.z;
    };
    // The stone comes first: it gives him a safe place, and after the second call he is left on
    // the ice, as the checks below need.
    const float onStone = wayAfter({50, 0, 50}), onIce = wayAfter({50, 0.2f, 130});
    EXPECT_LT(onStone, 1);
    EXPECT_GT(onIce, 4);
    // The icy slab begins at z = 120, so the safe place has to be one from before he went onto it.
    EXPECT_LT(player->GetSafePos().z, 120) << "nobody is brought back onto ice";

    const IceController& ice = *player->object().get<IceController>();
    EXPECT_TRUE(ice.IsOnIce());
    hands.tap("Dodge");
    world.steps(3);
    EXPECT_FALSE(ice.IsOnIce());
    world.steps(60);

    block("Wall", {50, 2, 142}, {20, 4, 1});
    // Called only to bring him against the wall, whose face is at z = 141.5; the distance doesn't
    // matter here.
    wayAfter({50, 0.2f, 136});
    const float atWall = place().z;
    hands.setStick(Stick::left, {0, -1});
    world.steps(15);
    EXPECT_GT(atWall - place().z, 0.8f) << "nothing holds him there";
}

TEST_F(PlayerMoves, IsSlowerForAMomentAfterALandingAShotAndWhatSlowsHim) {
    auto& legs = *player->object().get<CharacterMovementControl>();
    // Without the vertical part, so that falling and jumping don't count as pace.
    const auto speed = [&] { return glm::length(flat(player->GetVelocity())); };
    hands.setStick(Stick::left, {0, 1});
    player->SetPosition({50, 4, 50});
    SceneObject& cloud = block("Cloud", {50, 2, 50}, {20, 1, 20});
    // A trigger in the path of his fall. If it were taken for ground, the loop below would end
    // near y = 2.5 and not at the floor.
    cloud.get<BoxCollider>()->isTrigger = true;
    world.steps(2);
    while (!player->IsOnGround()) world.steps(1);
    EXPECT_LT(place().y, 0.3f);
    world.steps(2);
    EXPECT_LT(speed(), 3);
    world.steps(30);
    EXPECT_GT(speed(), 6.5f);
    // The stick stays held throughout, so each dip in his speed comes from the one thing just
    // done, and he has to be back at full pace before the next.
    legs.ReleasedArrow();
    world.steps(9);
    EXPECT_LT(speed(), 2);
    world.steps(30);
    EXPECT_GT(speed(), 6.5f);
    legs.Jump(15);
    world.steps(5);
    EXPECT_GT(place().y, 0.5f);
    world.steps(60);
    player->SlowDown(1);
    world.steps(2);
    EXPECT_LT(speed(), 5);
    world.steps(30);
    EXPECT_GT(speed(), 6.5f);
}

TEST_F(PlayerMoves, IsBroughtBackToTheLastWideAndFirmGround) {
    block("Ice", {70, 0.5f, 50}, {8, 1, 8});
    block("Pillar", {90, 0.5f, 50}, {3, 1, 3});
    block("Raft", {110, 0.5f, 50}, {8, 1, 8}).tag = "MovingPlatform";
    player->SetPosition({50, 0, 50});
    world.steps(20);
    // He can stand on all three, but none may become his safe place: the pillar is just 3 wide and
    // the raft is tagged as a moving platform. The x tells them apart, as they lie 20 units from
    // one another.
    for (const float x : {70, 90, 110}) {
        player->SetPosition({x, 1, 50});
        world.steps(20);
        ASSERT_TRUE(player->IsOnGround());
        EXPECT_EQ(player->GetSafePos().x, 50);
    }
    hands.setStick(Stick::left, {0, 1});
    player->SetCanCollide(false);
    player->StartDrowning();
    world.steps(50);
    EXPECT_LT(place().y, 0.2f) << "he sinks";
    world.steps(45);
    // The stick is held all along, yet he is where he was brought back to: it doesn't move him
    // yet, and a blow at this moment is refused.
    EXPECT_LT(distance(place(), {50, 0, 50}), 0.1f) << "and gets his breath";
    EXPECT_FALSE(
        player->object().get<DamageableCharacter>()->ReceiveDamage({.poise = 0, .from = place()}));
    world.steps(40);
    EXPECT_GT(place().z, 51);
    // The test had switched his collisions off before he sank, so his return has to switch them on
    // again.
    EXPECT_TRUE(player->CanCollide());

    player->StartDrowning();
    // Switching him off cuts the drowning short. It must not leave him drowning, or without
    // control, once he is on again.
    player->object().setOn(false);
    player->object().setOn(true);
    EXPECT_FALSE(player->IsDrowning());
    EXPECT_FALSE(player->InputPaused());
}

TEST_F(PlayerMoves, HisStepsAreHeardAndRaiseDust) {
    int steps = 0;
    audio::posted.join(&player->object(),
                       [&](std::string_view name, SceneObject*) { steps += name == "Step"; });
    int dust = 0;
    // Returns the steps heard in 100 physics steps and starts their count anew. `dust` isn't
    // reset: it adds up the particles alive after each step, so it tells only whether there were
    // any.
    const auto watch = [&] {
        for (int i = 0; i < 100; ++i) {
            world.steps(1);
            for (const auto* foot : player->object().getAllInChildren<FootStepDetector>())
                dust += foot->object().getInChildren<ParticleSystem>()->count();
        }
        return std::exchange(steps, 0);
    };
    EXPECT_EQ(watch(), 0);
    EXPECT_EQ(dust, 0);
    hands.setStick(Stick::left, {0, 1});
    EXPECT_NEAR(watch(), 8, 2);
    EXPECT_GT(dust, 0);
}

TEST_F(PlayerMoves, LooksAtWhatIsWorthIt) {
    SceneObject& statue = createObject("Statue");
    statue.add<PointOfInterest>().radius = 5;
    const SceneObject& head = *world.find("Head");
    // Places the statue relative to him and returns where his head points after 100 steps. At 9
    // units it is beyond the radius of 5 and gives the direction to compare with; at 3 it is
    // within.
    const auto look = [&](Vec3 from) {
        statue.setPosition(place() + from);
        player->PlayAnim("Idle_Blend");  // whoever stands for long looks round
        world.steps(100);
        return heading(head.forward());
    };
    const float ahead = look({9, 1, 0});
    EXPECT_GT(std::abs(angleDifference(ahead, look({3, 1, 0}))), 20);
    EXPECT_NEAR(angleDifference(ahead, look({9, 1, 0})), 0, 5);
}

TEST_F(PlayerMoves, FallsInHurtGetsUpAndIsFree) {
    for (const bool byOthers : {false, true}) {
        // Set before he arrives: in this pass someone else holds the input, and getting up must
        // not release it.
        if (byOthers) PlayerGlobal::SetGetUpDontUnlockInput();
        SceneObject& hole = createObject("Hole");
        hole.setPosition({50, 150, 50});
        hole.add<LevelSpawn>(
            [](LevelSpawn& spawn) { spawn.forcePosition = spawn.spawnInjuredFalling = true; });
        ArrivalPlace::takePlayerIn({});
        world.steps(20);
        while (place().y > 0.1f) world.steps(1);
        world.steps(90);
        EXPECT_TRUE(player->IsFallingInjured()) << "he lies there";
        EXPECT_TRUE(player->InputPaused());
        world.steps(300);
        EXPECT_FALSE(player->IsFallingInjured());
        EXPECT_EQ(player->InputPaused(), byOthers) << "a cutscene goes on";
        // Ends the pause that the second pass leaves on purpose.
        player->UnPauseInput_Cutscene();
    }
}

TEST_F(PlayerMoves, GetsUpWhenHisAnimatorStartsAnew) {
    player->PlayAnim("LandInjured");
    world.steps(5);
    // The clip is cut off after 5 steps. He must find his way back to standing even so, and not
    // stay in the pose of one who lies there.
    player->ResetAnimator();
    world.steps(15);
    EXPECT_TRUE(player->GetAnimator()->isPlaying("Idle_Blend"));
}

TEST_F(PlayerMoves, EachPressCountsInItsPlace) {
    std::string deeds;
    PlayerGlobal::did.join(&player->object(), [&](PlayerDeed deed) {
        if (deed == PlayerDeed::rolled) deeds += "rolls ";
        if (deed == PlayerDeed::slammed) deeds += "slams ";
    });
    // Returns the deeds since the last call and forgets them, so that each check sees only its
    // own.
    const auto after = [&](int steps) {
        world.steps(steps);
        return std::exchange(deeds, {});
    };
    const auto tap = [&](const char* action) { hands.tap(action); };

    tap("Attack");
    world.steps(5);
    tap("Dodge");
    EXPECT_EQ(after(3), "") << "the blow comes first";
    // The press during the blow wasn't lost: it waits, and the roll follows once the blow is over.
    EXPECT_EQ(after(100), "rolls ");

    hands.press("Attack");
    world.steps(40);
    EXPECT_TRUE(player->object().get<WeaponControl>()->IsChargingHeavy());
    tap("Dodge");
    EXPECT_EQ(after(2), "rolls ") << "what is only being charged is dropped";
    hands.release("Attack");
    // Letting go after the roll must not set off the heavy blow that was dropped.
    EXPECT_EQ(after(100), "");

    for (const char* strike : {"Attack", "MouseSlash"}) {
        tap("Dodge");
        world.steps(5);
        tap(strike);
        world.steps(3);
        EXPECT_TRUE(player->IsDoingRollingAttack()) << strike;
        after(100);
    }

    player->SetPosition({50, 6, 50});
    world.steps(5);
    tap("Dodge");
    EXPECT_EQ(after(3), "") << "there is nothing to push against";
    tap("Attack");
    // Just the slam: the roll refused in the air isn't kept for the landing either.
    EXPECT_EQ(after(150), "slams ");

    hands.press("LockMoveAim");
    hands.press("Shoot");
    world.steps(10);
    const Vec3 aimsFrom = place();
    hands.setStick(Stick::left, {1, 0});
    world.steps(20);
    EXPECT_TRUE(player->IsChargingArrow());
    EXPECT_LT(distance(place(), aimsFrom), 0.1f) << "the stick aims";
    hands.setStick(Stick::left, {0, 0});
    // "Shoot" is still held here, so it is the blow that ends the aiming and not the release.
    tap("Attack");
    world.steps(2);
    EXPECT_FALSE(player->IsChargingArrow());
    hands.release("Shoot");
    hands.release("LockMoveAim");
    after(100);

    player->speedMultiplier = 0.8f;  // a spell
    tap("Dodge");
    EXPECT_EQ(after(5), "");
    tap("Attack");
    world.steps(3);
    EXPECT_FALSE(player->IsSlashing());
}

TEST_F(PlayerMoves, RollsAndStrikesWhereHeLooksWhoeverHasTurnedHim) {
    // Both calls make the same turn, and the stick is at rest, so the roll can take its direction
    // only from him. It goes toward -x, against the forward of his root.
    for (const bool byRotation : {true, false}) {
        const Vec3 start = place();
        if (byRotation)
            player->SetRotation(turnAbout(axis::up, 90));  // of his root: he looks to the left
        else
            player->SetForward(axis::right);
        hands.tap("Dodge");
        world.steps(40);
        EXPECT_LT(place().x, start.x - 4);
    }
}

TEST_F(PlayerMoves, RollsStrikesFallsAndIsPushedAlikeAtAnyFrameRate) {
    auto& health = *player->object().get<DamageableCharacter>();
    int rate = 0;
    // Rounds to whole frames: half a second at 20 frames a second is 10 frames, at 82 it is 41.
    const auto goOn = [&](float seconds) {
        for (int i = 0; i < int(std::lround(seconds * float(rate))); ++i) world.frame(1.0 / rate);
    };
    // Each act starts from the same place after half a second of rest, and only the level distance
    // counts.
    const auto wayOf = [&](auto act) {
        player->SetPosition({50, 0, 50});
        goOn(0.5f);
        const Vec3 start = place();
        act();
        goOn(1.5f);
        return distance(flat(place()), flat(start));
    };
    hands.setStick(Stick::left, {0, 1});
    world.steps(5);
    hands.setStick(Stick::left, {0, 0});
    // That makes 20, 82 and 144.
    for (rate = 20; rate <= 144; rate += 62) {
        SCOPED_TRACE(rate);
        EXPECT_NEAR(wayOf([&] { hands.tap("Dodge"); }), 6.17f, 0.05f);
        EXPECT_NEAR(wayOf([&] { hands.tap("Attack"); }), 1.23f, 0.02f);
        // Else the wounds from each rate would add up.
        health.HealToFull();
        EXPECT_NEAR(wayOf([&] {
                        const Vec3 from = place() - axis::forward;
                        health.ReceiveDamage({.poise = 0, .from = from, .at = place()});
                    }),
                    1.32f, 0.02f);
        player->SetPosition({50, 12, 50});
        const double start = Clock::time();
        while (place().y > 0.1f) world.frame(1.0 / rate);
        EXPECT_NEAR(Clock::time() - start, 0.58, 0.03);
    }
}

TEST_F(PlayerMoves, FallsGentlyFromAnEdgeHeRolledOver) {
    block("Ledge", {50, 1, 50}, {6, 2, 6});
    player->SetPosition({50, 2, 51});
    hands.setStick(Stick::left, {0, 1});
    hands.tap("Dodge");
    // Each step may add at most 0.08 to the drop of the one before. If he took the speed of the
    // roll or of a long fall over the edge, the first drop would already be greater.
    float fall = 0;  // in a step
    while (place().y > 0.5f) {
        const float height = place().y;
        world.steps(1);
        EXPECT_LT(height - place().y, fall + 0.08f);
        fall = height - place().y;
    }
}

TEST_F(PlayerMoves, IsNotSeenThroughTheBankWhileHeFalls) {
    const auto isSeenThroughWalls = [&] {
        const Drawable* mesh = player->playerVisuals->getInChildren<Drawable>();
        return mesh->properties.number("_ShowSilhouette") > 0;
    };
    block("Ledge", {50, 5, 50}, {6, 2, 6});
    player->SetPosition({50, 6, 51});
    world.steps(10);
    EXPECT_TRUE(isSeenThroughWalls());
    hands.setStick(Stick::left, {0, 1});
    while (place().y > 3) world.steps(1);
    EXPECT_FALSE(isSeenThroughWalls());
    hands.setStick(Stick::left, {0, 0});
    world.steps(60);
    EXPECT_TRUE(isSeenThroughWalls());
}

TEST_F(PlayerMoves, HurtsWhomHeDivesOnto) {
    SceneObject& object = createObject("Target");
    object.setPosition(place());
    object.setLayer("Enemy");
    object.add<SphereCollider>([](SphereCollider& ball) { ball.centre.y = 1; });
    const auto& target =
        object.add<DamageableCharacter>([](DamageableCharacter& d) { d.maxHealth = 50; });
    player->SetPosition(place() + axis::up * 7.0f, true);
    world.steps(2);
    // He is in the air, where an attack becomes a dive, and the target stands straight below.
    hands.tap("Attack");
    world.steps(70);
    EXPECT_LT(target.currentHealth, 50);
}

TEST_F(PlayerMoves, StandsStillOnWhatMoves) {
    for (const bool travels : {false, true})
        for (const Vec3& way : {Vec3{4, 0, 0}, Vec3{0, 3, 0}, Vec3{2, 2, 2}}) {
            SceneObject& raft = block("Raft", {90, 4.5f, 50}, {8, 1, 8});
            raft.tag = "MovingPlatform";
            // Needed by the passes in which Ferry moves the raft by its Body.
            raft.add<Body>([](Body& body) { body.isKinematic = true; });
            raft.add<MovingPlatform>();
            raft.add<Ferry>([&](Ferry& ferry) {
                ferry.way = way;
                ferry.travels = travels;
            });
            player->SetPosition({90, 5, 50});
            world.steps(10);
            const Vec3 stood = place() - raft.position();
            float off = 0;
            for (int i = 0; i < 300; ++i) {
                world.steps(1);
                // Keeps the greatest distance, since the raft swings back and a slip could cancel
                // out by the end.
                off = std::max(off, distance(place() - raft.position(), stood));
            }
            EXPECT_LT(off, 0.03f) << text::join(way, travels ? ", travels" : "");
            raft.destroy();
            world.steps(2);
        }
}

TEST_F(PlayerMoves, MakeNoPlaceSafeWhereHeHasJustFallenTo) {
    const Vec3 safe = player->GetSafePos();
    player->SetPosition({120, 25, 50});
    while (player->GetVelocity().y > -10) world.steps(1);
    while (player->GetVelocity().y < -10) world.steps(1);
    // The first loop waits until he falls fast, the second until the landing has stopped him, so
    // this is asked at the moment he has come down.
    EXPECT_EQ(player->GetSafePos(), safe) << "it may be the bottom of a pit";
    world.steps(30);
    EXPECT_LT(distance(player->GetSafePos(), place()), 1) << "it is none: he stands there";
}
