/*
 * A boss is spawned out of reach of the player, and the world is then stepped by hand while
 * states, health and scene objects are read back. The fixture holds the boss and small helpers. A
 * test brings him near or puts him straight into a state, lets steps pass and then checks. Some
 * tests call his blows directly, so that neither his choice of move nor his clips decide the
 * outcome. Waits for a state are loops with a limit, so a boss who hangs fails a check instead of
 * blocking the run.
 */
#include "game/bosses/gravedigger/ai_gravedigger.h"

#include "engine/animation/animator.h"
#include "engine/render/light.h"
#include "game/actors/damageable_character.h"
#include "game/ai/game_node.h"
#include "game/bosses/gravedigger/grave_blocker.h"
#include "game/bosses/gravedigger/gravedigger_helpers.h"
#include "game/core/base_key.h"
#include "game/enemies/fighters/ai_grunt.h"
#include "game/story/cutscenes/soul_scenes.h"
#include "tests/game/actors/player_level.h"

namespace {

class Gravedigger : public PlayerLevel {
protected:
    // Thirty units are too far for him to begin the fight by himself, so each test decides when he
    // does. The id is the key under which his death is looked up in the save later on.
    Gravedigger() {
        digger = spawn(templates::find("bosses/gravedigger"),
                       player->object().position() + Vec3(0, 0, 30))
                     ->get<AI_Gravedigger>();
        digger->object().get<BaseKey>()->uniqueId = "crypt_gravedigger";
        world.steps(10);
    }
    Damageable& health() const { return *digger->object().get<Damageable>(); }
    // Sets his invulnerability to zero first, so that a blow soon after another still counts.
    // Poise and force are zero, and the blow comes from his own place.
    void hurt(float damage) const {
        health().SetInvul(0);
        const Vec3 place = digger->object().position();
        health().ReceiveDamage({.damage = damage, .poise = 0, .from = place, .force = 0});
    }
    void comeNear() { digger->object().setPosition(player->object().position() + Vec3(0, 0, 5)); }
    // Empty references in the list are skipped before their type is asked for. Types derived from
    // AI_Grunt count as well, if isA holds for them.
    static int minions() {
        int count = 0;
        for (const Ref<AI_Brain>& one : AI_Brain::brainList)
            count += one && one->type().isA(typeOf<AI_Grunt>());
        return count;
    }
    Ref<AI_Gravedigger> digger;
};

}  // namespace

TEST_F(Gravedigger, WaitsForThePlayerAndHurtsWhoStandsStill) {
    world.steps(100);
    EXPECT_FALSE(digger->fightStart);
    comeNear();
    const int before = player->GetHealth();
    world.steps(300);
    EXPECT_TRUE(digger->fightStart);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Gravedigger, GoesFromTheSlamIntoTheNextBlow) {
    using State = AI_Brain::AIState;
    player->SetGodMode(true);
    comeNear();
    // At most a hundred steps. If he never slams, the assertion below ends the test.
    for (int i = 0; i < 100 && digger->state != State::Slam; ++i) world.steps(1);
    ASSERT_EQ(digger->state, State::Slam);
    for (int i = 0; i < 500 && digger->state == State::Slam; ++i) world.steps(1);
    // The states between two blows are passed over, but a second Slam on the way fails at once.
    // The last Attack has to be a new one, since he is in PrepJump when the wait for it begins.
    for (const State next : {State::Attack, State::PrepJump, State::Attack}) {
        for (int i = 0; i < 500 && digger->state != next; ++i) {
            ASSERT_NE(digger->state, State::Slam) << "it only opens the fight";
            world.steps(1);
        }
        EXPECT_EQ(digger->state, next);
    }
}

TEST_F(Gravedigger, GoesOnAtOnceWhenHisSlamsAreCutOff) {
    using State = AI_Brain::AIState;
    player->SetGodMode(true);
    comeNear();
    world.steps(5);
    digger->SetState(State::SwordSlam);
    world.steps(20);
    // Another clip takes the place of the slam's after twenty steps, so the rest of that clip
    // can't move him on. He has to leave the state within the next twenty steps all the same, and
    // clear the flag for the repeat.
    digger->anim->play("Move");
    world.steps(20);
    EXPECT_NE(digger->state, State::SwordSlam);
    EXPECT_FALSE(digger->anim->getBool("slamrepeat"));
    EXPECT_EQ(world.all<Bullet>().size(), 0u) << "no wave without a slam";
}

TEST_F(Gravedigger, TheWaveOfHisSlamRunsAlongTheGroundToWhoStandsFarAway) {
    digger->object().setPosition(player->object().position() + Vec3(0, 0, 12));
    digger->object().setRotation(lookAlong(-axis::forward));
    digger->friendly = true;  // he stands still
    const int before = player->GetHealth();
    // Called without the state or the clip of a slam. At twelve units the player is beyond the
    // blow itself, so the loss of health within sixty steps has to come from the wave.
    digger->SlamImpact();
    world.steps(60);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Gravedigger, ShutsInAlsoWhoTalksMeanwhileAndIsNotShotInHisSleep) {
    SceneObject& gate = createObject("Gate");
    gate.setOn(false);
    digger->arenaBounds = &gate;
    // He is still thirty units away and the fight hasn't begun, so the arrow must cost him
    // nothing.
    const float before = health().GetCurrentHealth();
    const Vec3 place = digger->object().position();
    health().ReceiveDamage({.damage = 10, .from = place, .type = Damageable::DamageType::Arrow});
    EXPECT_EQ(health().GetCurrentHealth(), before);

    comeNear();
    world.steps(5);
    // The pause comes five steps after the player is near. The gate has to be shut by then and
    // must not wait for the pause to end.
    AI_Brain::Pause();
    EXPECT_TRUE(gate.isOn());
    world.steps(5);
    AI_Brain::Resume();
    // The gate follows him both ways during the fight: it opens when he is switched off and shuts
    // when he is back.
    digger->object().setOn(false);
    EXPECT_FALSE(gate.isOn());
    digger->object().setOn(true);
    EXPECT_TRUE(gate.isOn());
    world.steps(15);
    // No step passes between the deadly blow and the check, so the gate has to open within the
    // blow itself.
    hurt(1000);
    EXPECT_FALSE(gate.isOn());
}

TEST_F(Gravedigger, WhoSlipsBehindHimIsNotHitNorWhenHeTurnsRound) {
    digger->object().setPosition(player->object().position() + Vec3(0, 0, 3));
    digger->fightStart = true;
    const int before = player->GetHealth();
    // Turns him, strikes and gives the hit four steps to arrive.
    const auto swing = [&](Vec3 way) {
        digger->object().setRotation(lookAlong(way));
        digger->DoSlashDamage();
        world.steps(4);
    };
    swing(axis::forward);
    // He turns to the player after a blow that was struck the other way. That blow must not land
    // late through the turn.
    digger->object().setRotation(lookAlong(-axis::forward));
    world.steps(4);
    EXPECT_EQ(player->GetHealth(), before);
    // The same blow from the same place, now towards the player, does hit. So the miss before was
    // due to his direction and not to the distance.
    swing(-axis::forward);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(Gravedigger, CallsTheDeadWhoGoWithHimAndLeavesHisSoul) {
    player->SetGodMode(true);
    // Four graves stand at x offsets of -5, -2, 1 and 4, six units behind the player. Two minions
    // are expected later, so more graves than dead are on offer.
    for (int i = 0; i < 4; ++i) {
        SceneObject& grave = createObject("Grave");
        grave.setPosition(player->object().position() + Vec3(float(i) * 3 - 5, 0, -6));
        grave.add<GameNode>();
    }
    // Remembered before the fight, because his death has to bring back just this light.
    const Colour ambience = surroundings().ambient;
    comeNear();
    world.steps(5);
    hurt(health().maxHealth * 0.5f);
    // Looks once in fifty steps, for a thousand steps at most.
    for (int i = 0; i < 20 && !digger->isSpawningZombies; ++i) world.steps(50);
    EXPECT_TRUE(digger->isSpawningZombies);
    world.steps(200);
    EXPECT_EQ(minions(), 2);

    hurt(1000);
    world.steps(5);
    EXPECT_EQ(digger->state, AI_Brain::AIState::Dead);
    EXPECT_EQ(minions(), 0);
    EXPECT_EQ(surroundings().ambient, ambience);
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("crypt_gravedigger"));
    // He stays for a while as a dead body. In the end he is switched off and not destroyed, since
    // his object is still read here.
    world.steps(700);
    EXPECT_FALSE(digger->object().isOn());
}

TEST_F(Gravedigger, AnArrowFindsASlabWhileHeWalksAndAnyHitBreaksIt) {
    // Looks the slab up anew at each call, because it is gone once it breaks. A pointer kept from
    // before would then be dangling.
    const auto slab = [&]() -> GraveBlocker* {
        SceneObject* found = world.find("Slab");
        return found ? found->get<GraveBlocker>() : nullptr;
    };
    Bullet& arrow = world.make<Bullet>("Arrow");
    arrow.object().setPosition(player->object().position());
    health().IsBeingHomedOn(&arrow);
    world.steps(1);
    ASSERT_TRUE(slab());
    // Damage of zero is enough to break it, and the call reports that the hit was taken. The slab
    // is gone one step later.
    EXPECT_TRUE(slab()->ReceiveDamage(
        {.damage = 0, .poise = 0, .type = Damageable::DamageType::Arrow, .force = 0}));
    world.steps(1);
    EXPECT_FALSE(slab());

    digger->SetState(AI_Brain::AIState::Slam);
    health().IsBeingHomedOn(&arrow);
    EXPECT_FALSE(slab()) << "he has no hand free";
}

TEST_F(Gravedigger, OneWhoTeachesNeverDies) {
    // The component stands alone here, without the boss or his brain.
    auto& teacher = world.make<GravediggerDamageable>("Teacher");
    world.steps(2);
    teacher.WaitForHeavyNoPrompt();
    for (int i = 0; i < 3; ++i) {
        // Without this the second and third blow could fall into the time after the first and
        // prove nothing.
        teacher.SetInvul(0);
        teacher.ReceiveDamage({.damage = 500, .poise = 0, .force = 0});
        world.steps(10);
    }
    EXPECT_TRUE(teacher.IsAlive());
    EXPECT_FALSE(teacher.waitForMelee);
    EXPECT_TRUE(teacher.waitForHeavy) << "that was no heavy blow";
}
