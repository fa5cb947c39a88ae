/*
 * Fires the bow powers in a bare physics world, without a hero. The fixture gives each power a
 * copyable arrow and a holder, then drives it as the game would: Held once per step while the
 * string is drawn, then Release or Cancel. What happened is read from the arrows in flight, from
 * the hits counted on straw targets along +z, or from the points of the laser's line.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/render/line_renderer.h"
#include "game/actors/player_global.h"
#include "game/core/game_save.h"
#include "game/weapons/powers/arrow_variants.h"
#include "game/weapons/powers/bow_variants.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "tests/game/core/memory_store.h"
#include "tests/physics/physics_world.h"

namespace {

class Straws : public Damageable {
public:
    int hits = 0;
    // The count is at least 1 after the increment, so the result converts to true and the blow
    // counts as landed.
    bool ReceiveDamage(const Hit&) override { return ++hits; }
};
COMPONENT(Straws, Damageable)

/// Somebody at the origin who shoots along +z.
class BowVariants : public testing::Test {
protected:
    BowVariants() { GameSave::currentSave = std::make_shared<GameSave>("slot1"); }

    /// An arrow to copy, out of the way.
    template <class Arrow>
    SceneObject& arrow() {
        SceneObject& object = world.ball("Arrow", {0, -50, 0}, 0.1f);
        object.setLayer("PlayerBullets");
        object.add<Body>([](Body& body) { body.useGravity = false; });
        object.add<Arrow>([](Arrow& one) {
            one.shootSpeed = 20;
            // Without homing the arrows keep the heading they left with, which the fan test
            // compares to the degree.
            one.homingAngle = 0;
        });
        return object;
    }
    template <class Power, class Arrow = ArrowBullet>
    Power& power() {
        Power& made = world.make<Power>("Power", [&](Power& one) {
            one.arrowPrefab = &arrow<Arrow>();
            one.timeForFullCharge = 0.2f;
        });
        made.object().setRotation(turnAbout(axis::up, 180));
        made.Init(holder, {}, nullptr, &holder);
        world.steps(1);
        return made;
    }
    void draw(_ArrowPower& bow, int steps) {
        for (int i = 0; i < steps; ++i) {
            bow.Held();
            world.steps(1);
        }
    }
    // Whole degrees, sorted, so that neither rounding noise nor the order in which the world lists
    // its arrows matters.
    std::vector<float> headings() {
        std::vector<float> all;
        for (const ArrowBullet* one : world.all<ArrowBullet>())
            if (one->IsAlive())
                all.push_back(std::round(angleDifference(0, heading(one->shootVector))));
        std::sort(all.begin(), all.end());
        return all;
    }
    Straws& straw(float z) { return world.box("Straw", {0, 0, z}, {1, 2, 0.5f}).add<Straws>(); }

    // Members are built from here downwards: the world has to exist before the holder and the
    // charge pool are put into it.
    MemoryStore store;
    PhysicsWorld world;
    SceneObject& holder = createObject("Holder");
    UIArrowChargeBar& pool = world.make<UIArrowChargeBar>();
};

}  // namespace

TEST_F(BowVariants, SpreadTheirArrows) {
    auto& fan = power<ArrowSpreadShot>();
    draw(fan, 20);
    fan.Release();
    EXPECT_EQ(headings(), (std::vector<float>{-16, -8, 0, 8, 16}));
    world.steps(1);
    for (ArrowBullet* one : world.all<ArrowBullet>()) one->object().destroy();
    world.steps(1);

    auto& shotgun = power<ArrowShotgun, ShotgunArrow>();
    draw(shotgun, 2);
    shotgun.Release();
    EXPECT_EQ(headings().size(), 5u);
}

TEST_F(BowVariants, LinkedShotsAreDrawnAtOnceAfterAHit) {
    auto& bow = power<ArrowLinkedShot, LinkedArrow>();
    const Straws& target = straw(3);
    for (const int pause : {5, 20}) {
        draw(bow, 15);
        bow.Release();
        // Waits for the hit itself, so that the pause is counted from there and not from the
        // release.
        for (const int before = target.hits; target.hits == before;) world.steps(1);
        world.steps(pause);
        draw(bow, 2);
        // After 5 steps two steps of drawing give a full charge; after 20 the favour has lapsed
        // and the same two steps are too few.
        EXPECT_EQ(bow.charge == 1, pause < 15) << pause;
        bow.Cancel();
        world.steps(20);
    }
}

TEST_F(BowVariants, PiercingArrowsHitEverybodyUpToTheWall) {
    auto& bow = power<_ArrowPower, PiercingArrow>();
    const Straws &first = straw(3), &second = straw(6);
    world.box("Wall", {0, 0, 9}, {4, 4, 1});
    const Straws& behind = straw(12);
    draw(bow, 15);
    bow.Release();
    world.steps(60);
    EXPECT_EQ(first.hits, 1);
    EXPECT_EQ(second.hits, 1);
    EXPECT_EQ(behind.hits, 0);
}

TEST_F(BowVariants, ALaserIsReflectedFourTimes) {
    auto& sight = power<LaserSight>();
    auto& line = createObject("Line", &sight.object()).add<LineRenderer>();
    sight.onStart();
    for (const float z : {-5.0f, 5.0f}) world.box("Bumper", {0, 0, z}, {4, 4, 1}).tag = "Bumper";
    draw(sight, 2);
    EXPECT_TRUE(line.isEnabled());
    // The start, four turning points between the bumpers and the end make six.
    EXPECT_EQ(line.points.size(), 6u);
    sight.Cancel();
    world.steps(1);
    EXPECT_FALSE(line.isEnabled());
}
