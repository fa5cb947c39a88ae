/*
 * Fights the servant in an arena spawned around the player and checks his slam, the powers he
 * gains, his pulls to the posts, his volleys, his fire, the silence and the soul he leaves. Powers
 * are either won by lowering his health or switched on through his flags, and cooldowns are set to
 * zero so that the wanted attack comes soon. God mode is on wherever the player's health isn't
 * being measured. Several tests end with a deadly blow to see what has to vanish with him.
 */
#include "game/bosses/silent_servant/ai_silent_servant.h"

#include "game/bosses/redeemer/redeemer_missile.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/bosses/silent_servant/silent_fireball.h"
#include "game/bosses/silent_servant/upgrader_soul.h"
#include "game/core/globals.h"
#include "game/places/door_trigger.h"
#include "game/platform/achievement_control.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class SilentServant : public PlayerLevel {
protected:
    SilentServant() {
        Globals& globals = world.make<Globals>("Manager");
        globals.solidLayers = globals.floorLayers = LayerMask::of({"World"});
        chance().seed(5);
        arena = spawn(templates::find("silent/arena"), player->object().position());
        servant = arena->child("Servant")->get<AI_SilentServant>();
        world.steps(3);
    }
    Damageable& health() const { return *servant->object().get<Damageable>(); }
    // Takes points, not a share of health; 1000 serves as the deadly blow. Invulnerability is
    // cleared first so that the blow counts.
    void hurt(float damage) const {
        health().SetInvul(0);
        const Vec3 place = servant->object().position();
        health().ReceiveDamage(
            {.damage = damage, .poise = 0, .from = place + axis::right, .at = place, .force = 0});
    }
    Ref<SceneObject> arena;
    Ref<AI_SilentServant> servant;
};

}  // namespace

TEST_F(SilentServant, StrikesWhoStandsBeforeHim) {
    const int before = player->GetHealth();
    world.steps(200);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(SilentServant, SendsABombAfterWhoHasGotAwayFromHisSlam) {
    player->SetGodMode(true);
    servant->hasBombs = true;
    for (int i = 0; i < 300 && servant->state != State::Slam; ++i) world.steps(1);
    ASSERT_EQ(servant->state, State::Slam);
    // Height is dropped before the direction is made a unit vector, so the 20 units are measured
    // along the ground and away from the servant.
    const Vec3 away = unit(flat(player->object().position() - servant->object().position()));
    player->SetPosition(servant->object().position() + away * 20.0f);
    for (int i = 0; i < 200 && world.all<RedeemerMissile>().empty(); ++i) world.steps(1);
    EXPECT_FALSE(world.all<RedeemerMissile>().empty());
}

TEST_F(SilentServant, WinsThePlayersPowersOneByOneAsHeIsHurtAndKeepsThem) {
    struct Case {
        float health;
        bool bombs, fire, hookshot;
    };
    player->SetGodMode(true);
    servant->hasAllPowers = true;
    // The order matters, as one servant goes through all cases. Bombs come between 95 and 80
    // percent of health, fire by 60 and the hookshot by 40. The last case heals him fully and
    // expects him to keep all three.
    for (const Case& one :
         {Case{0.95f, false, false, false}, Case{0.8f, true, false, false},
          Case{0.6f, true, true, false}, Case{0.4f, true, true, true}, Case{1, true, true, true}}) {
        health().SetHealth(health().maxHealth * one.health);
        world.steps(1);
        EXPECT_EQ(servant->hasBombs, one.bombs) << one.health;
        EXPECT_EQ(servant->hasFire, one.fire) << one.health;
        EXPECT_EQ(servant->hasHookshot, one.hookshot) << one.health;
    }
}

TEST_F(SilentServant, PullsHimselfToThePostsOfHisArenaOnly) {
    player->SetGodMode(true);
    // This post stands 40 units from the middle and is there as a lure. Being pulled to it would
    // take him far beyond the 15 units allowed below.
    spawn(templates::find("powers/post"), arena->position() + Vec3(0, 0, -40));
    servant->hasHookshot = true;
    servant->hookshotCooldown = 0;
    float farthest = 0;
    for (int i = 0; i < 600 && servant->hookshotCharges < 2; ++i) {
        world.steps(1);
        farthest = std::max(farthest, distance(servant->object().position(), arena->position()));
    }
    EXPECT_EQ(servant->hookshotCharges, 2);
    EXPECT_LT(farthest, 15);
}

TEST_F(SilentServant, LetsGoOfAPostThatHeCannotReach) {
    player->SetGodMode(true);
    const Vec3 middle = arena->position();
    servant->hookshotPosts = {spawn(templates::find("powers/post"), middle + Vec3(0, 0, -30))};
    // The wall stands 12 units out, between him and his only post at 30. The charge has to be
    // counted although he never arrives; otherwise he would hang on the rope for good.
    block("Wall", middle + Vec3(0, 2, -12), {60, 4, 1});
    servant->hasHookshot = true;
    servant->hookshotCooldown = 0;
    for (int i = 0; i < 800 && servant->hookshotCharges < 1; ++i) world.steps(1);
    EXPECT_EQ(servant->hookshotCharges, 1);
}

TEST_F(SilentServant, GoesOnFromAPostThatHeIsAlreadyAt) {
    player->SetGodMode(true);
    servant->hookshotPosts.clear();
    // One post on either side of the middle, each only 4 units from it, leaves him next to no way
    // to travel.
    for (const float side : {-4.0f, 4.0f})
        servant->hookshotPosts.push_back(
            spawn(templates::find("powers/post"), arena->position() + Vec3(side, 0, 0)));
    servant->hasHookshot = servant->hasAllPowers = true;  // then one pull is all
    servant->hookshotCooldown = 0;
    // With frames of a tenth of a second he may arrive in the very frame of the throw, so the pull
    // has to end properly without a frame in between.
    constexpr double slow = 0.1;  // throw and arrival fall into one frame
    for (int i = 0; i < 120 && servant->state != State::Jump; ++i) world.frames(1, slow);
    EXPECT_EQ(servant->state, State::Jump) << "he leaps back to the middle";
}

TEST_F(SilentServant, FinishesHisVolleyWhateverComesButDeath) {
    player->SetGodMode(true);
    servant->hasBombs = true;
    servant->SetState(State::Throw);
    world.steps(100);
    EXPECT_GT(servant->missileCount, 3);
    // A running volley refuses any change to Chase and reports it by returning false. It has to
    // end by itself, with the full number thrown.
    EXPECT_FALSE(servant->SetState(State::Chase));
    world.steps(190);
    EXPECT_NE(servant->GetState(), State::Throw);
    EXPECT_EQ(servant->missileCount, servant->maxMissileCount);

    servant->SetState(State::Throw);
    world.steps(100);
    EXPECT_FALSE(world.all<RedeemerMissile>().empty());
    // Death is the exception: it breaks off the second volley, and the missiles already in the air
    // are gone one step later.
    hurt(1000);
    world.steps(1);
    EXPECT_EQ(servant->GetState(), State::Dead);
    EXPECT_TRUE(world.all<RedeemerMissile>().empty()) << "who has won dies of none of them";
}

TEST_F(SilentServant, HisFireStaysWithHimUntilHisEnd) {
    player->SetGodMode(true);
    servant->hasFire = true;
    hurt(health().maxHealth * 0.5f);
    // The wait ends at two fireballs; the one kept from the front of the list is then followed
    // through landing and through his death.
    for (int i = 0; i < 2000 && servant->theFireballs.size() < 2; ++i) world.steps(1);
    ASSERT_EQ(servant->theFireballs.size(), 2u);
    const Ref<SilentFireball> fireball = servant->theFireballs.front();
    world.steps(200);
    ASSERT_TRUE(fireball);
    EXPECT_TRUE(fireball->HasLanded());
    EXPECT_LT(distance(fireball->object().position(), servant->object().position()), 12);
    hurt(1000);
    world.steps(2);
    EXPECT_FALSE(fireball);
}

TEST_F(SilentServant, SixQuickPressesBreakTheSilence) {
    player->SetGodMode(true);
    servant->SetState(State::Chase);
    // Calls the handler of the slam's animation event directly, so the silence begins without
    // waiting for the slam itself.
    servant->Anim_TuningSlamImpact();
    const Ref<SilenceEffect> silence = servant->silenceEffect;
    world.steps(5);
    EXPECT_LT(player->speedMultiplier, 0.5f);
    for (int i = 0; i < 6; ++i) {
        // Checked before each press, so the silence has to outlast the fifth and end with the
        // sixth. The two buttons alternate, starting with MouseSlash.
        EXPECT_TRUE(silence->IsLocked()) << i;
        hands.tap(i % 2 ? "Attack" : "MouseSlash");
        world.steps(3);
    }
    EXPECT_FALSE(silence->IsLocked());
    world.steps(2);
    EXPECT_EQ(player->speedMultiplier, 1);

    servant->Anim_TuningSlamImpact();
    const Ref<SilenceEffect> another = servant->silenceEffect;
    // Switching the arena off has to release the player at once: no step runs before the checks,
    // and his speed would otherwise stay reduced in the next room.
    arena->setOn(false);
    EXPECT_FALSE(another->IsLocked()) << "out of his room";
    EXPECT_EQ(player->speedMultiplier, 1);
}

TEST_F(SilentServant, HisSoulBettersOnePowerAndTakesThePlayerElsewhere) {
    player->SetGodMode(true);
    const Ref<UpgraderSoul> soul = arena->child("Soul")->get<UpgraderSoul>();
    soul->upgradeKey = "bombs";
    soul->targetDoor = "hall_fortress_door";
    GameSave& save = *GameSave::currentSave;
    auto& announced = AchievementControl::unlockedAchievements;
    // The list is static and may still hold entries from another test, which would spoil the exact
    // comparison below.
    announced.clear();
    hurt(1000);
    // No step runs between the blow and this check, so both keys are saved at the moment of death.
    // The achievement is announced only later, while the soul does its work.
    for (const char* id : {"upgraded_bombs", "ach_bomb"})
        EXPECT_TRUE(save.IsKeyUnlocked(id)) << id << " also for who quits now";
    world.steps(150);
    EXPECT_TRUE(announced.empty());
    for (int i = 0; i < 1000 && soul; ++i) world.steps(1);
    EXPECT_FALSE(servant);
    EXPECT_EQ(announced, std::vector<std::string>{"ach_bomb"});
    EXPECT_EQ(DoorTrigger::currentTargetDoor, "hall_fortress_door");
    EXPECT_FALSE(player->InputPaused());
    // The target door is static as well, and is emptied so that no later test starts with it.
    DoorTrigger::currentTargetDoor.clear();
}
