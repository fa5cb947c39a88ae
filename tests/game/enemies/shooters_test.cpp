// Those who shoot, and what they shoot: ghoul, mage, plague knight.
#include <gtest/gtest.h>

#include "game/ai/combat_engager.h"
#include "game/ai/player_sensor.h"
#include "game/bosses/silent_servant/silent_fireball.h"
#include "game/enemies/shooters/ai_ghoul.h"
#include "game/enemies/shooters/ai_mage_brain.h"
#include "game/enemies/shooters/ai_plague.h"
#include "game/enemies/shooters/fire_columns.h"
#include "game/enemies/shooters/plague_bomb.h"
#include "game/enemies/shooters/plague_bullets.h"
#include "game/weapons/enchants/enchant_controller.h"
#include "game/weapons/inventory_item.h"
#include "game/weapons/powers/arrow_bullet.h"
#include "tests/game/enemies/enemy_world.h"

using State = AI_Brain::AIState;

namespace {

/// Its player is as tall as a shot flies high.
class ShootingWorld : public EnemyWorld {
public:
    // The collider covers heights from 0.8 to 1.6, where the shots pass. The body is switched on
    // so that they can touch it, and is kinematic so that no hit pushes the player away from the
    // place that the tests measure from.
    ShootingWorld() {
        player->add<SphereCollider>([](SphereCollider& head) {
            head.centre = {0, 1.2f, 0};
            head.radius = 0.4f;
        });
        Body& body = *player->get<Body>();
        body.isKinematic = true;
        body.setEnabled(true);
    }
    // Relies on the player starting with 1000 points; 999 in the tests below therefore means
    // exactly one point lost.
    bool isHurt() const { return health->currentHealth < 1000; }
    // Measured in space, so a difference in height counts too.
    float playerDistance(const Component& from) const {
        return distance(from.object().position(), player->position());
    }
};

}  // namespace

TEST(Ghoul, ComesIntoRangeShootsAndGoesElsewhere) {
    ShootingWorld world;
    auto& ghoul = world.enemy<AI_Ghoul>({0, 0, 18}, "enemies/ghoul");
    // He starts at 18 and has to come, so the test doesn't depend on his seeing the player.
    ghoul.SetAlwaysKnowWherePlayerIs(true);
    ASSERT_TRUE(world.within(8, [&] { return ghoul.state == State::Shoot; }));
    const Vec3 place = ghoul.object().position();
    EXPECT_NEAR(world.playerDistance(ghoul), ghoul.shootRange, 1);
    EXPECT_TRUE(ghoul.activeBow->isOn());
    EXPECT_TRUE(world.within(3, [&] { return world.isHurt(); }));
    EXPECT_TRUE(world.within(2, [&] { return ghoul.state == State::Chase; }));
    EXPECT_TRUE(world.within(8, [&] { return ghoul.state == State::Shoot; }));
    // The second shot has to come from another place, more than one unit from the first.
    EXPECT_GT(distance(ghoul.object().position(), place), 1);
}

TEST(Ghoul, AStaggerOrDeathWhileHeDrawsCostsHimTheArrow) {
    ShootingWorld world;
    auto& ghoul = world.enemy<AI_Ghoul>({0, 0, 9}, "enemies/ghoul");
    ghoul.SetAlwaysKnowWherePlayerIs(true);
    // The order matters: after the stagger the same ghoul recovers and draws again, while after
    // his death there would be no second arrow.
    for (const char* message : {"Stagger", "OnDeath"}) {
        ASSERT_TRUE(world.within(8, [&] { return ghoul.theArrow.get() != nullptr; }));
        // A Ref of its own, because it has to tell about the arrow itself, whatever the ghoul does
        // with his.
        const Ref<ArrowBullet> arrow = ghoul.theArrow;
        ghoul.object().send(message);
        // Long enough for a loosed arrow to reach the player from nine units, so an unhurt player
        // means that it was never shot.
        world.steps(100);
        EXPECT_FALSE(arrow) << message;
        EXPECT_FALSE(world.isHurt()) << message;
    }
}

TEST(Mage, WhoIsStruckAppearsSomewhereElseAroundThePlayer) {
    ShootingWorld world;
    auto& mage = world.enemy<AI_MageBrain>({0, 0, 6}, "enemies/mage");
    mage.SetAlwaysKnowWherePlayerIs(true);
    world.steps(10);
    mage.object().get<Damageable>()->ReceiveDamage(
        {.poise = 0, .from = {0, 1, 0}, .at = {0, 1, 5}});
    EXPECT_EQ(mage.state, State::Interrupt);
    ASSERT_TRUE(world.within(1, [&] { return mage.state == State::Teleport; }));
    // A second hit while he vanishes mustn't throw him back into Interrupt.
    mage.object().send("GetHit");
    EXPECT_EQ(mage.state, State::Teleport) << "he vanishes to the end";
    ASSERT_TRUE(world.within(1, [&] { return mage.state == State::TeleportIn; }));
    EXPECT_NEAR(world.playerDistance(mage), mage.attackRange, 0.3f);
    ASSERT_TRUE(world.within(2, [&] { return mage.state == State::Attack; }));
    // He has to be at full size again by the time he attacks.
    EXPECT_NEAR(mage.object().localScale().x, 1, 0.01f);
    EXPECT_TRUE(world.within(4, [&] { return world.isHurt(); }));
}

TEST(Mage, WithoutAFreePlaceHeComesBackToHisOwn) {
    ShootingWorld world;
    // Each round adds one wall across x and one across z. The four stand two units from the
    // player, and their length of 4.5 reaches just to the outer faces at 2.25, so the corners are
    // closed and no place around him is free.
    for (const float side : {-1.0f, 1.0f}) {
        world.block({side * 2, 2, 0}, {0.5f, 4, 4.5f});
        world.block({0, 2, side * 2}, {4.5f, 4, 0.5f});
    }
    auto& mage = world.enemy<AI_MageBrain>({0, 0, 6}, "enemies/mage");
    world.steps(2);
    mage.SetState(State::TeleportOut);
    ASSERT_TRUE(world.within(2, [&] { return mage.state == State::TeleportIn; }));
    // Two units of play are left for what he moves after he has reappeared.
    EXPECT_LT(distance(mage.object().position(), {0, 0, 6}), 2);
}

TEST(Mage, FollowsNobodyThroughTheLevel) {
    ShootingWorld world;
    auto& mage = world.enemy<AI_MageBrain>({0, 0, 6}, "enemies/mage");
    ASSERT_TRUE(world.within(2, [&] { return mage.state == State::Attack; }));
    world.steps(20);
    // The player is now far beyond his reach, so a teleport around him would carry the mage
    // through the level.
    world.player->setPosition({0, 1, 60});
    mage.SetState(State::TeleportOut);
    ASSERT_TRUE(world.within(2, [&] { return mage.state == State::TeleportIn; }));
    EXPECT_LT(distance(mage.object().position(), {0, 0, 6}), 2);
    EXPECT_TRUE(world.within(2, [&] { return mage.state == State::Idle; }));
    // Gives a slow drift the time to show, which the check right after the teleport would miss.
    world.steps(250);
    EXPECT_LT(distance(mage.object().position(), {0, 0, 6}), 3) << "he glides away";
}

TEST(Mage, ADeadOneDissolvesWhateverHeWasDoing) {
    // Each state gets a world of its own, since the mage dies in every round.
    for (const State state : {State::Attack, State::Interrupt, State::TeleportOut}) {
        ShootingWorld world;
        auto& mage = world.enemy<AI_MageBrain>({0, 0, 6}, "enemies/mage");
        world.steps(5);
        mage.SetState(state);
        // The body is destroyed at the end of the dissolving, and the Ref tells when.
        const Ref<SceneObject> body = &mage.object();
        body->get<Damageable>()->ReceiveDamage(
            {.damage = 99, .poise = 0, .from = {0, 1, 0}, .at = {0, 1, 5}});
        EXPECT_TRUE(world.within(1.5f, [&] { return !body; })) << int(state);
    }
}

TEST(PlagueKnight, LobsABombWhoseCloudPoisonsOnce) {
    ShootingWorld world;
    auto& knight = world.enemy<AI_Plague>({0, 0, 12}, "enemies/plague_knight");
    ASSERT_TRUE(world.within(8, [&] { return world.first<PlagueExplosion>() != nullptr; }));
    const Ref<PlagueExplosion> cloud = world.first<PlagueExplosion>();
    EXPECT_LT(world.playerDistance(*cloud), 1);
    // With the knight switched off no second bomb can follow, so any harm from here on comes from
    // this cloud.
    knight.object().setOn(false);
    ASSERT_TRUE(world.within(2.5f, [&] { return world.isHurt(); }));
    EXPECT_TRUE(world.within(8, [&] { return !cloud; }));
    // Checked only when the cloud is gone, so the single point is the price of its whole life.
    EXPECT_EQ(world.health->currentHealth, 999);
}

TEST(PlagueKnight, SlamsWhoComesCloseAndShootsOnlySoFar) {
    ShootingWorld world;
    auto& knight = world.enemy<AI_Plague>({0, 0, 30}, "enemies/plague_knight");
    world.steps(100);
    EXPECT_EQ(knight.state, State::Idle);
    EXPECT_FALSE(knight.IsInCombat());
    // This puts the player four units from the knight, near enough for the slam, while 30 was too
    // far even for a shot.
    world.player->setPosition({0, 0, 26});
    EXPECT_TRUE(world.within(2, [&] { return world.isHurt(); }));
    EXPECT_EQ(knight.state, State::GrabSword);
    EXPECT_TRUE(world.within(3, [&] { return knight.state != State::GrabSword; }));
}

TEST(PlagueKnight, GoesToThePlaceOfTheSensorWithThePlayer) {
    ShootingWorld world;
    auto& knight = world.enemy<AI_Plague>({0, 0, 12}, "enemies/plague_knight");
    SceneObject& spot = createObject("Spot");
    spot.setPosition({8, 0, 12});
    auto& sensor = world.make<PlayerSensor>("Sensor");
    // The sensor only tells that the player is there; the knight walks to the target, which may be
    // elsewhere.
    sensor.target = &spot;
    knight.object().get<AI_PlayerNodeTracker>()->SetNodesExternal({&sensor});
    world.steps(20);
    // An inactive sensor must not draw him away.
    EXPECT_NE(knight.state, State::Chase);
    // Set by hand in place of a player who enters the sensor.
    sensor.active = true;
    EXPECT_TRUE(world.within(1, [&] { return knight.state == State::Chase; }));
    EXPECT_TRUE(world.within(8, [&] { return knight.state == State::Shoot; }));
    // The spot is eight units to his side, so he can't be this close to it without having walked
    // there.
    EXPECT_LT(distance(knight.object().position(), spot.position()), 2.5f);
}

// --- Shots

namespace {

// Makes a shot from its template and sends it off at once. The component must sit on the spawned
// object itself, and the reference holds only as long as the shot lives.
template <class T>
T& shoot(std::string_view name, Vec3 from, Vec3 way) {
    T& shot = *spawn(templates::find(name), from)->get<T>();
    shot.Shoot(way, 1);
    return shot;
}

}  // namespace

TEST(FireColumns, ATrailStandsOnTheGroundAndHurtsOnceAtATouch) {
    ShootingWorld world;
    // The pool is there before the shot, because the trail's columns are looked up below it
    // afterwards.
    auto& pool = *spawn(templates::find("enemies/fire_columns"))->get<FireColumnPool>();
    world.steps(2);
    auto& shot = shoot<FireColumnBullet>("enemies/fire_trail", {-8, 1, 9}, axis::right);
    // Without homing the trail stays parallel to x, so the x values alone give the distances
    // between the columns. It passes the player nine units away and leaves his health whole for
    // the last check.
    shot.homingValue = 0;
    world.steps(60);
    std::vector<float> places;
    for (const FireColumn* column : pool.object().getAllInChildren<FireColumn>()) {
        places.push_back(column->object().position().x);
        // The shot flies at height 1, but its columns stand on the floor.
        EXPECT_NEAR(column->object().position().y, 0, 0.01f);
    }
    // With fewer columns the loop below would compare little or nothing and still pass.
    ASSERT_GE(places.size(), 4u);
    // The children don't come in the order in which the trail set them down, and only neighbours
    // can be compared.
    std::sort(places.begin(), places.end());
    for (std::size_t i = 1; i < places.size(); ++i)
        EXPECT_NEAR(places[i] - places[i - 1], shot.distPerColumn, 0.25f);
    FireColumn* column = pool.GetFireColumn();
    column->SpawnAt({0, 0, 0}, 1);
    // The column stands on the player all this time and may take only one point.
    world.steps(40);
    EXPECT_EQ(world.health->currentHealth, 999);
}

/// That is what his charm promises.
TEST(FireColumns, SpareWhoIsFireproof) {
    ShootingWorld world;
    InventoryItem& charm = world.make<InventoryItem>(
        "Charm", [](InventoryItem& item) { item.prefab = templates::find("enchants/immunity"); });
    auto& worn = world.player->add<EnchantController>();
    world.steps(1);
    // The charm has to be worn before the column rises at the player's feet.
    worn.SetEnchant(0, &charm);
    spawn(templates::find("enemies/fire_column"))->get<FireColumn>()->SpawnAt({0, 0, 0}, 1);
    world.steps(40);
    EXPECT_FALSE(world.isHurt());
    // The fireball is handed the player's collider directly, so the charm is tested without a
    // flight that might miss.
    spawn(templates::find("bosses/silent_fireball"))
        ->get<SilentFireball>()
        ->onTriggerEnter(*world.player->get<SphereCollider>());
    EXPECT_FALSE(world.isHurt());
    worn.SetEnchant(0, nullptr);
}

TEST(FireColumns, WhenAllBurnThereIsNoneLeftUntilOneIsOut) {
    ShootingWorld world;
    auto& pool = world.make<FireColumnPool>("Pool", [](FireColumnPool& it) {
        it.fireColumnTemplate = templates::find("enemies/fire_column")->get<FireColumn>();
        it.baseCount = 3;
    });
    world.steps(1);
    // The columns stand nine units aside at z 0, 1 and 2. Spawning each one before asking for the
    // next uses up the pool of three.
    for (int i = 0; i < 3; ++i) pool.GetFireColumn()->SpawnAt({9, 0, float(i)}, 1);
    // An empty pool gives null and makes no fourth column, so a caller has to check what it gets.
    EXPECT_FALSE(pool.GetFireColumn());
    // A column that has burnt out can be had again.
    EXPECT_TRUE(world.within(2, [&] { return pool.GetFireColumn() != nullptr; }));
}

TEST(RingBullet, WeavesUntilItIsTurnedBack) {
    ShootingWorld world;
    auto& ball = shoot<RingBullet>("enemies/ring_shot", {0, 1, 20}, -axis::forward);
    float widest = 0;
    for (int i = 0; i < 60; ++i) {
        world.steps(1);
        // The ball flies along z and weaves along x. The largest offset is gathered step by step,
        // because at any single moment it may be near the middle of its wave.
        widest = std::max(widest, std::abs(ball.subBullet->position().x));
    }
    EXPECT_NEAR(widest, ball.wavePower, 0.1f);
    ball.ChangeDirection(axis::forward, 1);
    const float offset = ball.subBullet->localPosition().x;
    world.steps(20);
    // Once turned back it flies straight and keeps the offset it had at that moment, without
    // returning to the middle.
    EXPECT_EQ(ball.subBullet->localPosition().x, offset);
    EXPECT_GT(ball.GetVelocity().z, 0);
}

TEST(PlagueBullet, SlowsDownAndBurstsInTheAir) {
    ShootingWorld world;
    auto& wad = shoot<PlagueBullet>("enemies/plague_shot", {-20, 1, 10}, axis::right);
    const Ref<SceneObject> object = &wad.object();
    world.steps(5);
    // Measured shortly after the start, as the later speed is compared with it: 50 steps must cost
    // it more than three tenths.
    const float early = glm::length(wad.GetVelocity());
    world.steps(50);
    EXPECT_LT(glm::length(wad.GetVelocity()), early * 0.7f);
    // It flies away from the player's line at z 10 with nothing set in its way, so it has to burst
    // by itself.
    EXPECT_TRUE(world.within(1.2f, [&] { return !object; }));
}
