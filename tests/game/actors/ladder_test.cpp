/*
 * Checks how the player takes hold of ladders, climbs them and lets go, including locked ladders,
 * ladders that vanish and vines that carry him. The fixture puts a ladder against the side of a
 * ledge and the player one unit before it; the tests then move him through taps and the left stick
 * and look at his height, his collider and whether he is on a ladder. Input is read as the world
 * steps, so every tap needs steps after it to show its effect.
 */
#include "game/actors/player/ladder.h"
#include "engine/physics/body.h"
#include "game/actors/damageable_character.h"
#include "game/world/objects/ladders/vine_ladder.h"
#include "game/world/signals/base_lock.h"
#include "tests/game/actors/player_level.h"

namespace {

/// The hero before a ladder that leads north to a ledge, 4 units above.
class Ladders : public PlayerLevel {
protected:
    Ladders() {
        // The block is 4 high and 4 deep around its middle, so its top lies at height 4 and its
        // near side at z = 2, where the ladder stands.
        block("Ledge", home + Vec3(0, 2, 4), {8, 4, 4});
        ladder = spawn(templates::find("ladder"), home + Vec3(0, 0, 2), turnAbout(axis::up, 180));
        player->SetPosition(before);
        // Gives him time to come to rest before the ladder, so that it is within his grasp when a
        // test begins.
        world.steps(20);
    }
    float height() const { return player->object().position().y; }
    void grab() {
        hands.tap("Action");
        world.steps(2);
    }

    static constexpr Vec3 before = home + Vec3(0, 0, 1);
    Ref<SceneObject> ladder;
};

}  // namespace

TEST_F(Ladders, HeClimbsSafelyAndWalksOnAtTheTop) {
    grab();
    world.steps(20);
    EXPECT_TRUE(player->IsOnLadder());
    const float hangsAt = height();
    EXPECT_GT(hangsAt, 0.4f) << "the first pull";
    // On the ladder neither a hit nor the attack and dodge buttons may do anything: he keeps his
    // three points and his height.
    player->object().get<DamageableCharacter>()->ReceiveDamage({.poise = 0, .from = before});
    hands.tap("Attack");
    hands.tap("Dodge");
    world.steps(20);
    EXPECT_EQ(player->GetHealth(), 3);
    EXPECT_NEAR(height(), hangsAt, 0.01f);

    hands.setStick(Stick::left, {0, 1});
    world.steps(30);
    // The stick is let go before he is up; the last part of the way onto the ledge goes on by
    // itself.
    hands.setStick(Stick::left, {0, 0});
    world.steps(60);
    EXPECT_FALSE(player->IsOnLadder() || player->InputPaused());
    EXPECT_NEAR(height(), 4, 0.05f);
    EXPECT_LT(player->object().forward().z, -0.9f) << "his root looks back";
    // On a ladder his radius is 0.2, and it has to be back at 0.4 once he stands on top.
    EXPECT_EQ(player->object().get<SphereCollider>()->radius, 0.4f);
    grab();
    EXPECT_FALSE(player->IsOnLadder()) << "not from above";
}

TEST_F(Ladders, HeLetsGoAtTheFoot) {
    grab();
    hands.setStick(Stick::left, {0, 1});
    world.steps(15);
    EXPECT_GT(height(), 1.5f);
    hands.setStick(Stick::left, {0, -1});
    // The stick stays down the whole time. It first brings him to the foot and then, once he is
    // off, makes him walk away.
    world.steps(60);
    EXPECT_FALSE(player->IsOnLadder() || player->InputPaused());
    EXPECT_LT(player->object().position().z, before.z - 1) << "and walks away";
    grab();
    EXPECT_FALSE(player->IsOnLadder()) << "too far away";
}

TEST_F(Ladders, WhoSteersAsideOnOneKeepsHisSize) {
    // The reference is kept throughout, so the test also relies on the same collider being resized
    // rather than replaced.
    const SphereCollider& body = *player->object().get<SphereCollider>();
    grab();
    // Pushing sideways must not end the climb. His size may come back only when he gets off at the
    // foot.
    hands.setStick(Stick::left, {1, 0});
    world.steps(60);
    EXPECT_EQ(body.radius, 0.2f) << "there he is smaller";
    hands.setStick(Stick::left, {0, -1});
    world.steps(100);
    EXPECT_FALSE(player->IsOnLadder());
    EXPECT_EQ(body.radius, 0.4f);
}

TEST_F(Ladders, ALockedOneIsClimbedOnceItIsThere) {
    ladder->destroy();
    BaseKey& key = world.make<BaseKey>("Key");
    ladder = spawn(templates::find("ladder_lock"), home + Vec3(0, 0, 2), turnAbout(axis::up, 180));
    ladder->get<BaseLock>()->key = {&key};
    // Taps after 5 steps and looks 2 steps later. After the unlocking, the first tap thus comes at
    // step 5, too early, and the second at step 5 + 2 + 5 + 5 = 17, when the ladder can be
    // climbed.
    const auto canClimb = [&] {
        world.steps(5);
        grab();
        return player->IsOnLadder();
    };
    EXPECT_FALSE(canClimb());
    key.Unlock();
    EXPECT_FALSE(canClimb()) << "it grows downwards";
    world.steps(5);
    EXPECT_TRUE(canClimb());
}

TEST_F(Ladders, NeitherWhoTalksNorTheDeadClimb) {
    player->PauseInput_Talk(*ladder->get<Ladder>());
    grab();
    EXPECT_FALSE(player->IsOnLadder());
    player->UnPauseInput_Talk(*ladder->get<Ladder>());
    world.steps(20);
    auto& health = *player->object().get<DamageableCharacter>();
    // With one point left, the next hit is his last.
    health.ForceHealth(1);
    health.ReceiveDamage({.poise = 0, .from = before});
    grab();
    EXPECT_FALSE(player->IsOnLadder());
}

TEST_F(Ladders, WhoBrushesPastOneForAMomentHasLeftIt) {
    const Vec3 away = before - axis::forward * 10.0f;
    // He leaves, is back within reach for a single step and leaves again. Entering and leaving so
    // close together must not leave the ladder remembered as near.
    for (const auto& [place, steps] : {std::pair(away, 5), {before, 1}, {away, 5}}) {
        player->SetPosition(place);
        world.steps(steps);
    }
    grab();
    EXPECT_FALSE(player->IsOnLadder()) << "he would fly to it";
}

TEST_F(Ladders, OfARoomThatIsGoneDontHoldHim) {
    grab();
    world.steps(5);
    // Switching the ladder off under him has to free him, and it must not catch him again from
    // afar.
    ladder->setOn(false);
    world.steps(10);
    EXPECT_FALSE(player->IsOnLadder());
    player->SetPosition(before - axis::forward * 10.0f);
    grab();
    EXPECT_FALSE(player->IsOnLadder());
}

TEST_F(Ladders, AVineTakesAlongWhoStandsCloseToIt) {
    ladder->destroy();
    const Ref<SceneObject> object =
        spawn(templates::find("vine_ladder"), home + Vec3(0, 0, 1.5f), turnAbout(axis::up, 180));
    auto* vine = object->get<VineLadder>();
    // The blow is given as coming from the vine's own place, so what differs between the calls is
    // just how far away the player stands.
    const auto strikeFrom = [&](float away) {
        player->SetPosition(home - axis::forward * away);
        world.steps(10);
        const Vec3 place = vine->object().position();
        vine->ReceiveDamage({.poise = 0, .from = place, .type = Damageable::DamageType::Arrow});
        EXPECT_TRUE(vine->moving);
        world.steps(20);
    };
    // At 5 units behind home he is 6.5 from the vine, which moves without him.
    strikeFrom(5);
    EXPECT_EQ(height(), 0);
    player->SetPosition(home);
    // He is close now, but the vine is still moving from the last blow, and a second one must not
    // make it take him along halfway.
    vine->ReceiveDamage({.poise = 0, .from = home});
    EXPECT_FALSE(vine->movePlayer) << "it is busy";
    while (vine->moving) world.steps(1);
    // From home, 1.5 units away, the same blow carries him up to the ledge.
    strikeFrom(0);
    while (vine->moving) world.steps(1);
    world.steps(20);
    EXPECT_NEAR(height(), 4, 0.05f);
    EXPECT_FALSE(player->InputPaused());

    player->SetPosition(home);
    // The grip starts the ride as well, without a blow.
    object->get<VineLadderGrip>()->Trigger();
    EXPECT_TRUE(vine->movePlayer);
}
