/*
 * Plays the fight against the grandmother, from her throws and volleys of ghosts to the pot that
 * fires like a cannon. The fixture places her across a room from the player, and the tests wait
 * for her states with comesTo(). Fire that gets into her mouth interrupts her, and her death ends
 * the ghosts and, after a scene, returns control to the player. The remaining tests take her
 * helpers one by one: the camera pull, a single ghost, the scene in which she is first seen, and
 * the push of her dash.
 */
#include "engine/render/particle_system.h"
#include "game/actors/damageable_character.h"
#include "game/bosses/grandma/grandma_boss.h"
#include "game/bosses/grandma/grandma_fire_detector.h"
#include "game/bosses/grandma/grandma_helpers.h"
#include "game/bosses/grandma/grandma_pot.h"
#include "game/core/base_key.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/story/dialogue/npc_trigger.h"
#include "game/weapons/player_equipment.h"
#include "game/weapons/powers/arrow_fire_blast.h"
#include "game/weapons/powers/fire_arrow.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class Grandma : public PlayerLevel {
protected:
    Grandma() {
        // A fixed seed makes her random choices the same in each run, which the counted throws and
        // time limits below rely on.
        chance() = Random(1);
        player->SetGodMode(true);
        SceneObject& centre = createObject("Centre");
        centre.setPosition(player->object().position() + Vec3(0, 0, 6));
        boss = spawn(templates::find("bosses/grandma"), centre.position() + Vec3(0, 0, 6))
                   ->get<GrandmaBoss>();
        // The centre lies halfway between her and the player, six units from each, and is handed
        // over before her first step.
        boss->roomCentre = &centre;
        boss->object().get<BaseKey>()->uniqueId = "c_grandead";
    }
    DamageableCharacter& health() const { return *boss->object().get<DamageableCharacter>(); }
    // Counts 50 steps to the second and returns at once when she is already in the state.
    bool comesTo(State state, int seconds) {
        for (int i = 0; i < seconds * 50 && boss->state != state; ++i) world.steps(1);
        return boss->state == state;
    }
    Ref<GrandmaBoss> boss;
};

}  // namespace

TEST_F(Grandma, ThrowsFourTimesWithVolleysBetweenAndEndsAsACannon) {
    world.steps(1);
    // Her volleys between the throws come only when she has lost health, so she is brought down to
    // 0.6 of it here.
    health().SetHealth(health().maxHealth * 0.6f);
    ASSERT_TRUE(comesTo(State::Shoot, 8));
    ASSERT_TRUE(comesTo(State::Patrol, 5));
    EXPECT_EQ(world.all<ChaserBullet>().size(), 3);
    ASSERT_TRUE(comesTo(State::Dash, 30));
    EXPECT_EQ(world.log.count("STATE CHANGE: Shoot"), 2) << "after the first and the third throw";
    ASSERT_TRUE(comesTo(State::Laser, 15));
    for (int i = 0; i < 100 && !boss->cannonMode; ++i) world.steps(1);
    world.steps(100);
    const auto shots = world.all<GrandmaBullet>();
    // Only shots that are switched on are counted, and more than five must be so after two seconds
    // of firing.
    EXPECT_GT(std::count_if(shots.begin(), shots.end(),
                            [](GrandmaBullet* one) { return one->object().isOn(); }),
              5);
    ASSERT_TRUE(comesTo(State::Patrol, 15)) << "and from the start";
    EXPECT_EQ(boss->throwCounter, 0);
}

TEST_F(Grandma, BurnsWhenFireFliesIntoHerMouth) {
    ASSERT_TRUE(comesTo(State::Laser, 45));
    for (int i = 0; i < 100 && !boss->cannonMode; ++i) world.steps(1);
    auto& mouth = *boss->object().getInChildren<GrandmaFireDetector>();
    // The flattened normal is 0 long for an upright pot and 1 for one lying level. Over 0.9 allows
    // a slant of about 25 degrees.
    EXPECT_GT(glm::length(flat(mouth.GetNormal())), 0.9f) << "the pot lies on its side";
    // A plain blow on the mouth is refused, so only fire interrupts her here.
    EXPECT_FALSE(mouth.ReceiveDamage({.damage = 5, .poise = 0, .force = 0}));
    mouth.FireInTheHole();
    EXPECT_EQ(boss->state, State::Interrupt);
    EXPECT_FALSE(boss->cannonMode);
    EXPECT_TRUE(comesTo(State::Patrol, 8));
}

TEST_F(Grandma, HerShotsLetFirePass) {
    constexpr float away = 7.5f;
    PlayerEquipment::instance->SetLeftHandWeapon("fire", false, false);
    ASSERT_TRUE(comesTo(State::Laser, 45));
    auto* power = player->object().getInChildren<ArrowFireBlast>();
    // At most 200 rounds of ten steps, or 40 s. Each round in cannon mode sends one fireball
    // against her shots, until one gets through and she leaves the Laser state.
    for (int i = 0; i < 200 && boss->state == State::Laser; ++i) {
        world.steps(10);
        if (!boss->cannonMode) continue;
        const auto& mouth = *boss->object().getInChildren<GrandmaFireDetector>();
        const Vec3 out = unit(flat(mouth.GetNormal()));
        const Ref<SceneObject> fire =
            spawn(templates::find("powers/fireball"), mouth.object().position() + out * away);
        // The fireball is made without the player's weapon, so the power that it belongs to must
        // be given to it before it is shot.
        fire->get<FireArrow>()->SetMaster(power);
        fire->get<FireArrow>()->Shoot(-out, 1);
    }
    EXPECT_EQ(boss->state, State::Interrupt);
}

TEST_F(Grandma, BecomesAPotAgainAfterFireHasMetHerInAHop) {
    ASSERT_TRUE(comesTo(State::PrepShoot, 45));
    // Two seconds into PrepShoot she is in the middle of a hop, not yet a pot. Being interrupted
    // there must not keep her from turning into one in the next round.
    world.steps(100);
    boss->object().getInChildren<GrandmaFireDetector>()->FireInTheHole();
    health().SetHealth(health().maxHealth * 0.6f);
    ASSERT_TRUE(comesTo(State::Patrol, 8));
    ASSERT_TRUE(comesTo(State::PrepShoot, 45)) << "with her volleys";
    EXPECT_TRUE(comesTo(State::Laser, 8));
}

TEST_F(Grandma, HerHairGoesOutWhenSheDiesBurning) {
    ASSERT_TRUE(comesTo(State::PrepShoot, 45));
    world.steps(60);
    boss->object().getInChildren<GrandmaFireDetector>()->FireInTheHole();
    world.steps(40);
    // Makes sure that the hair burns at all, or the check after her death would prove nothing.
    ASSERT_TRUE(boss->hairFire->isPlaying());
    health().ReceiveDamage({.damage = 1000, .poise = 0, .force = 0});
    world.steps(2);
    EXPECT_EQ(boss->state, State::Dead);
    EXPECT_FALSE(boss->hairFire->isPlaying());
}

TEST_F(Grandma, TakesHerGhostsWithHerAndGivesThePlayerHisHandsBack) {
    world.steps(1);
    spawn(templates::find("enemies/chaser"), player->object().position() + Vec3(5, 2, 0));
    world.steps(2);
    health().ReceiveDamage({.damage = 1000, .poise = 0, .force = 0});
    world.steps(2);
    EXPECT_EQ(boss->state, State::Dead);
    EXPECT_TRUE(world.all<ChaserBullet>().empty());
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("c_grandead"));
    EXPECT_TRUE(player->InputPaused());
    // Her last scene takes up to 14 s, and only at its end is she switched off and the pause
    // lifted.
    world.steps(14 * 50);
    EXPECT_FALSE(boss->object().isOn());
    EXPECT_FALSE(player->InputPaused());
}

TEST_F(Grandma, LeavesTheCameraToThePlayerWhenSheIsGone) {
    auto& pull = world.make<CameraFocusObjectLimited>("Watch");
    auto& camera = pull.object().add<GrandmaCamera>();
    camera.curve = Curve::line(0, 0, 1, 1);
    camera.SetFocus(&boss->object());
    world.steps(120);
    EXPECT_EQ(pull.strength, 1);
    // She is switched off but not destroyed, so the focus still exists and the pull has to let go
    // by itself.
    boss->object().setOn(false);
    world.steps(120);
    EXPECT_EQ(pull.strength, 0);
}

TEST_F(PlayerLevel, AGhostWaitsThenFollowsAndLetsItselfBeSentAway) {
    const Vec3 start = player->object().position() + Vec3(0, 0, 10);
    const auto shoot = [&] {
        const Ref<SceneObject> made = spawn(templates::find("enemies/chaser"), start + axis::up);
        auto* ghost = made->get<ChaserBullet>();
        ghost->ShootUp(start, 2);
        ghost->SetTargetPos(start, 2);
        // Held by a reference that becomes empty with the ghost, so its end can be checked.
        return Ref<ChaserBullet>(ghost);
    };
    const auto away = [&](const Ref<ChaserBullet>& ghost) {
        return distance(ghost->object().position(), player->object().position());
    };
    player->SetGodMode(true);
    const Ref<ChaserBullet> ghost = shoot();
    for (int i = 0; i < 200 && !ghost->onGround; ++i) world.steps(1);
    // It must still be about ten units off one second after landing, and come closer only in the
    // two seconds after that.
    world.steps(50);
    EXPECT_NEAR(away(ghost), 10, 1) << "it waits";
    world.steps(100);
    EXPECT_LT(away(ghost), 9);
    // It stands ahead of the player, so forward leads it away from him.
    ghost->ChangeDirection(axis::forward, 1);
    const float before = away(ghost);
    world.steps(25);
    EXPECT_GT(away(ghost), before + 5);

    const Ref<ChaserBullet> lost = shoot();
    // Its time is cut to 1 and the player is put far out of reach, so it must be gone within the
    // 400 steps.
    lost->maxExistTime = 1;
    player->SetPosition(start - axis::forward * 100.0f);
    world.steps(400);
    EXPECT_FALSE(lost) << "it doesn't follow for ever";
}

TEST_F(PlayerLevel, TheGrandmotherShowsHerselfOnceAndWincesAtABlade) {
    SceneObject& her = createObject("Her");
    her.setOn(false);
    auto& hitbox = her.add<GrandmaCutsceneHitbox>([](auto& made) { made.maxHealth = 10; });
    const auto visit = [&] {
        SceneObject& object = createObject("Visit");
        const Ref<SceneObject> made = &object;
        createObject("Stair", &object).add<NPCTrigger>();
        // Both visits use the same id, so the second finds the first one's key in the save,
        // removes itself and leaves her off.
        auto& key = object.add<BaseKey>([](BaseKey& k) { k.uniqueId = "mansion_seen_her"; });
        object.add<GrandmaActivator>([&](GrandmaActivator& lock) {
            lock.key = {&key};
            // The empty entry comes first on purpose: it must be skipped without keeping her from
            // being switched on.
            lock.activateList = {nullptr, &her};
        });
        world.steps(2);
        return made;
    };
    const Ref<SceneObject> first = visit();
    EXPECT_FALSE(her.isOn());
    // A count of 1 stands for a trigger that has been used, which is what the activator waits for.
    first->getInChildren<NPCTrigger>()->count = 1;
    world.steps(2);
    EXPECT_TRUE(her.isOn());
    her.setOn(false);
    EXPECT_FALSE(visit()) << "she has been seen";
    EXPECT_FALSE(her.isOn());
    her.setOn(true);

    const auto hit = [&](Damageable::DamageType type) {
        return hitbox.ReceiveDamage({.poise = 0, .type = type, .force = 0});
    };
    EXPECT_FALSE(hit(Damageable::DamageType::Fire));
    EXPECT_EQ(hitbox.GetCurrentHealth(), 10);
    EXPECT_TRUE(hit(Damageable::DamageType::Standard));
    EXPECT_EQ(hitbox.GetCurrentHealth(), 9);
}

TEST_F(PlayerLevel, TheGrandmothersDashPushesNobodyThroughAWall) {
    createObject("Room").add<GrandmaPot>();
    const Vec3 start = player->object().position();
    block("Wall", start + Vec3(1.5f, 1, 0), {1, 4, 10});
    for (int i = 0; i < 20; ++i) {
        // The push starts to his left and follows him in each step, so it drives him to the right
        // over and over.
        GrandmaPot::Push(player->object().position() - axis::right * 0.8f, axis::forward, 15);
        world.steps(1);
    }
    // The wall's near face is at 1.5 - 0.5 = 1 unit, so he must end between his start and that
    // face.
    EXPECT_NEAR(player->object().position().x, start.x + 0.5f, 0.5f);
}

TEST(GrandmaPot, SweepsShardsAndThePlayerOffTheWayOfADash) {
    PhysicsWorld world;
    // Without gravity the speeds below come from the push alone.
    physics::setGravity(Vec3(0));
    world.make<GrandmaPot>("Room");
    const auto shard = [&](Vec3 place) {
        SceneObject& made = createObject("Pot");
        made.setPosition(place);
        Body& body = made.add<Body>();
        GrandmaPot::AddPot(made);
        return Ref<Body>(&body);
    };
    const Ref<Body> left = shard({-4, 0, 0}), right = shard({0.5f, 0, 0}), far = shard({100, 0, 0});
    GrandmaPot::Push(Vec3(0), axis::forward, 8);
    world.steps(1);
    // A shard 100 units away is destroyed instead of pushed.
    EXPECT_FALSE(far);
    // The push fades with the distance from the path and points away from it: 8 / 4 = 2 to the
    // left. At 0.5 units the same division would give 16, but the strength is capped at 8.
    EXPECT_NEAR(left->velocity().x, -2, 0.1f);
    EXPECT_NEAR(right->velocity().x, 8, 0.2f) << "at its full strength within one unit";
    GrandmaPot::DestroyAll();
    world.steps(1);
    EXPECT_FALSE(left);
}
