/*
 * Takes the crow through its attack cycle in fixed physics steps and checks what that does to the
 * player, the egg, the paper crows, the quill and the save. The fixture sets the boss 12 units
 * from the player and fixes the random seed. Its bounded wait steps the world until the boss is in
 * a wanted state, and nearly all tests build on that or on a forced state. Between steps they move
 * the player or the boss and overwrite public fields to bring about one situation. Refs held
 * across a death or a hit show by turning false that the object is gone.
 */
#include "game/bosses/old_crow/old_crow_boss.h"

#include "engine/audio/audio.h"
#include "engine/physics/body.h"
#include "game/bosses/old_crow/crow_dash_line.h"
#include "game/bosses/old_crow/old_crow_egg.h"
#include "game/bosses/old_crow/sperm_bullet.h"
#include "game/bosses/old_crow/tiny_crow.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/places/door_trigger.h"
#include "tests/game/actors/player_level.h"

namespace {

using State = AI_Brain::AIState;

class OldCrow : public PlayerLevel {
protected:
    OldCrow() {
        Globals& globals = world.make<Globals>("Manager");
        globals.solidLayers = globals.floorLayers = LayerMask::of({"World"});
        // With a fixed seed the boss makes the same random choices on each run. Drawing another
        // random number anywhere earlier shifts the whole sequence, and with it the counts and
        // timings expected below.
        chance().seed(5);
        crow = make<OldCrowBoss>("bosses/old_crow", {0, 0, 12});
        crow->object().get<BaseKey>()->uniqueId = "example_oldcrow";
        world.steps(3);
    }
    // The offset runs along the world axes from where the player is at the moment of the call, so
    // moving him first changes the place.
    template <class T>
    Ref<T> make(const char* name, Vec3 fromPlayer) const {
        return spawn(templates::find(name), player->object().position() + fromPlayer)->get<T>();
    }
    // The blow comes from one unit to the target's right, without poise or force, and leaves the
    // damage at the struct's default. The result is whether the target accepted it, which the egg
    // test relies on.
    static bool hit(Damageable& target) {
        const Vec3 place = target.object().position();
        return target.ReceiveDamage(
            {.poise = 0, .from = place + axis::right, .at = place, .force = 0});
    }
    // Returns without a step if the state already holds, so waiting for a second visit needs
    // another state in between. The fatal assertion leaves only this helper; the calling test goes
    // on after it.
    void stepsUntil(State state) {
        for (int i = 0; i < 1000 && crow->GetState() != state; ++i) world.steps(1);
        ASSERT_EQ(crow->GetState(), state);
    }
    Ref<OldCrowBoss> crow;
};

}  // namespace

TEST_F(OldCrow, LandsOnWhoStandsStill) {
    stepsUntil(State::JumpSlam);
    // The crow is already above height 10 when this state is seen, so the 40 steps below have to
    // cover the fall, the blow and the settling at spawn height.
    EXPECT_GT(crow->object().position().y, 10);
    const int before = player->GetHealth();
    world.steps(40);
    EXPECT_LT(player->GetHealth(), before);
    EXPECT_NEAR(crow->object().position().y, crow->spawnPoint.y, 0.1f);
}

TEST_F(OldCrow, DashesAtWhoRollsOnAlongHisWayAndTurnsRoundForWhoSlipsBelowHim) {
    player->SetGodMode(true);
    // Moves the player only once the slam has begun, then returns the first state that follows it.
    // With 3 he is farther along the crow's flight and it can dash straight on; with -3 he is on
    // the side it came from, so it has to turn.
    const auto landsBefore = [&](float onward) {
        crow->object().setPosition(player->object().position() + Vec3(0, 0, 12));
        stepsUntil(State::JumpSlam);
        player->SetPosition(player->object().position() - axis::forward * onward);
        for (int i = 0; i < 100 && crow->GetState() == State::JumpSlam; ++i) world.steps(1);
        return crow->GetState();
    };
    EXPECT_EQ(landsBefore(3), State::Dash);
    // The first call ends in Dash. Forcing the preparation of a jump starts a fresh cycle for the
    // second call to wait on.
    crow->SetState(State::PrepJump);
    EXPECT_EQ(landsBefore(-3), State::Turn);
}

TEST_F(OldCrow, HurtsWhomHeMeetsAsHeDashes) {
    stepsUntil(State::JumpSlam);
    player->SetPosition(player->object().position() - axis::forward * 3.0f);
    stepsUntil(State::Dash);
    // Health is read after the dash has begun, so anything the landing cost him doesn't count. He
    // then stands 12 units ahead and 5 to the side, which makes this a test of contact off the
    // centre line.
    const int before = player->GetHealth();
    player->SetPosition(crow->object().position() + crow->object().forward() * 12.0f +
                        crow->object().right() * 5.0f);
    world.steps(90);
    EXPECT_LT(player->GetHealth(), before);
}

TEST_F(OldCrow, IsHeardInTimeBeforeEachDash) {
    player->SetGodMode(true);
    // A value before any clock time makes the first comparison fail if the event is never posted.
    // Later events overwrite it, so it holds the time of the latest one.
    float heard = -1;
    audio::posted.join(&player->object(), [&](std::string_view event, SceneObject*) {
        if (event == "OldCrowPrepDash") heard = Clock::time();
    });
    stepsUntil(State::JumpSlam);
    player->SetPosition(player->object().position() - axis::forward * 3.0f);
    stepsUntil(State::Dash);
    EXPECT_NEAR(heard, Clock::time(), 0.05f) << "he still has to get up from his landing";
    // Passing through Turn ensures that the next Dash is a new one, as the wait would otherwise
    // return at once. This time the sound has to lead the dash by 0.5 to 1 second.
    stepsUntil(State::Turn);
    stepsUntil(State::Dash);
    EXPECT_GT(Clock::time() - heard, 0.5f);
    EXPECT_LT(Clock::time() - heard, 1);
}

TEST_F(OldCrow, ShootsAlongTheChainThroughWhoStaysOnIt) {
    const int before = player->GetHealth();
    crow->SetState(State::MegaDashAtPlayer);
    world.steps(20);
    EXPECT_TRUE(crow->dashAtPlayerLine->IsGenerating());
    EXPECT_EQ(player->GetHealth(), before) << "the chain only warns";
    stepsUntil(State::MegaDash);
    world.steps(40);
    // Exactly one point is lost in 40 steps, so staying on the chain doesn't hurt again and again.
    EXPECT_EQ(player->GetHealth(), before - 1);
}

TEST_F(OldCrow, HurtsNobodyOnHisWayToAFirstChain) {
    const int before = player->GetHealth();
    // The entry is copied out before the list that holds it is replaced. With one entry left there
    // is no choice of chain.
    const Ref<SceneObject> fence = crow->megaDashData[1];
    crow->megaDashData = {fence};
    crow->object().setPosition(player->object().position() + Vec3(26, 0, -5.4f));
    crow->SetState(State::MegaDashPrep);
    stepsUntil(State::MegaDash);
    stepsUntil(State::PrepJump);
    EXPECT_EQ(player->GetHealth(), before);
    // The crow was set about 26.6 units away (26 aside and 5.4 along z), so a focus that had gone
    // with it there would be beyond 19.
    EXPECT_LT(distance(crow->camFocus->object().position(), player->object().position()), 19)
        << "so far away he doesn't take the camera along";
}

TEST_F(OldCrow, EndsEveryOtherRunOnTheChainsAndLaysOneEggOnceHeIsHurt) {
    player->SetGodMode(true);
    // Counts which state follows Turn. The dash count is set to 3 each time so that the run is due
    // to end. A Turn that outlasts 100 steps is counted as Turn itself and so breaks the
    // comparison below.
    const auto endsOfRuns = [&](int count) {
        std::map<State, int> ends;
        for (int i = 0; i < count; ++i) {
            crow->dashCount = 3;
            crow->SetState(State::Turn);
            for (int step = 0; step < 100 && crow->GetState() == State::Turn; ++step)
                world.steps(1);
            ++ends[crow->GetState()];
        }
        return ends;
    };
    EXPECT_EQ(endsOfRuns(20),
              (std::map<State, int>{{State::MegaDashAtPlayer, 10}, {State::PrepJump, 10}}));
    auto& health = *crow->object().get<Damageable>();
    health.SetHealth(health.maxHealth * 0.5f);
    EXPECT_EQ(endsOfRuns(20)[State::PrepBirthChild], 1) << "no other while there is one";
    int eggs = 0;
    for (int i = 0; i < 40; ++i) {
        // An egg that still exists would keep the next one from being laid, so it is removed
        // before each run. The field is emptied before the object is destroyed.
        if (crow->egg) std::exchange(crow->egg, nullptr)->object().destroy();
        eggs += endsOfRuns(1)[State::PrepBirthChild];
    }
    // One in five of 40 runs is about 8 eggs; the bounds accept 3 to 15 to leave room for chance.
    EXPECT_GT(eggs, 2);
    EXPECT_LT(eggs, 16) << "one run in five";
}

TEST_F(OldCrow, HisEggPullsOnceItHasRestedAndBreaksAtTheFirstHitAfterItsLanding) {
    player->SetGodMode(true);
    const auto egg = make<OldCrowEgg>("bosses/crow_egg", {-12, 0, 0});
    egg->SetMaster(crow.get());
    world.steps(2);
    EXPECT_FALSE(hit(*egg)) << "still in his beak";
    // Thrown at its own place, the egg rises and comes down without changing its distance to the
    // player, so a later approach is due to the pull.
    egg->ThrowAt(egg->object().position());
    world.steps(10);
    EXPECT_FALSE(hit(*egg)) << "in the air";
    while (egg->inAir) world.steps(1);
    EXPECT_FALSE(hit(*egg)) << "has just landed";
    EXPECT_EQ(egg->currentStrength, 0);
    const auto away = [&] {
        return length(flat(egg->object().position() - player->object().position()));
    };
    world.steps(60);
    const float before = away();
    world.steps(100);
    EXPECT_LT(away(), before - 1);
    world.steps(1500);
    ASSERT_TRUE(egg) << "it lies there until then";
    EXPECT_TRUE(hit(*egg));
    world.steps(1);
    EXPECT_FALSE(egg);
}

TEST_F(OldCrow, APaperCrowClingsToThePlayerUntilItIsHit) {
    constexpr int flock = 6;  // each flies at its own height
    std::vector<Ref<TinyCrow>> crows;
    for (int i = 0; i < flock; ++i) {
        crows.push_back(make<TinyCrow>("bosses/paper_crow", {0, 2, 3}));
        crows.back()->Spawn(axis::forward, crow.get());
        // These crows were not released by the boss, so the test does the counting itself. Without
        // it the count after one loss could not be 5.
        ++crow->tinyCrowCounter;
    }
    world.steps(1);
    for (const Ref<TinyCrow>& one : crows) one->attacking = true;
    const auto findSticky = [&] {
        return std::ranges::find_if(crows, [](const Ref<TinyCrow>& one) { return one->sticky; });
    };
    for (int i = 0; i < 600 && findSticky() == crows.end(); ++i) world.steps(1);
    ASSERT_NE(findSticky(), crows.end());
    const Ref<TinyCrow> paper = *findSticky();
    EXPECT_EQ(paper->object().parent(), &player->object());
    hit(*paper->object().get<Damageable>());
    world.steps(2);
    EXPECT_FALSE(paper);
    EXPECT_EQ(crow->tinyCrowCounter, flock - 1);

    crow->object().get<Damageable>()->ForceHealth(0);
    world.steps(2);
    for (const Ref<TinyCrow>& one : crows) EXPECT_FALSE(one) << "they go with him";
}

TEST_F(OldCrow, AQuillCrawlsAfterThePlayerWhoCanSendItBackOnce) {
    const auto quill = make<SpermBullet>("bosses/crow_quill", {-9, 1, 0});
    quill->SetMaster(crow.get());
    // It is shot upwards, so coming closer than its starting distance of about 9 must be due to
    // its own steering.
    quill->Shoot(axis::up, 1);
    const auto away = [&] {
        return distance(quill->object().position(), player->object().position());
    };
    world.steps(120);
    ASSERT_TRUE(quill);
    EXPECT_LT(away(), 8.5f);

    quill->ChangeDirection(-axis::right, 1);
    world.steps(5);
    const float sentBack = away();
    // This second change points back at the player. If it were obeyed, the distance would shrink
    // instead of growing on.
    quill->ChangeDirection(axis::right, 1);
    world.steps(20);
    EXPECT_GT(away(), sentBack) << "only once";
    EXPECT_EQ(quill->object().layer(), layers::find("PlayerBullets"));
    world.frames(250, Clock::stepTime);
    EXPECT_TRUE(quill) << "however late he has struck it";
}

TEST_F(OldCrow, HisEndTakesTheChainsAlongAndProtectsThePlayer) {
    crow->SetState(State::MegaDashAtPlayer);
    const Ref<CrowDashLine> line = crow->dashAtPlayerLine;
    auto& health = *crow->object().get<Damageable>();
    // Any remaining invulnerability is cleared so that the deadly blow counts.
    health.SetInvul(0);
    health.ReceiveDamage({.damage = 1000, .poise = 0, .force = 0});
    world.steps(2);
    EXPECT_EQ(crow->GetState(), State::Dead);
    EXPECT_FALSE(line);
    EXPECT_FALSE(crow->SetState(State::Dash));
    EXPECT_TRUE(GameSave::currentSave->IsKeyUnlocked("example_oldcrow"));
    const int before = player->GetHealth();
    make<OldCrowBoss>("bosses/old_crow", {0, 0, 6});
    world.steps(250);
    EXPECT_EQ(player->GetHealth(), before);
    // Reading and emptying this static in one go keeps the arrival from reaching the next test.
    EXPECT_EQ(std::exchange(Arrival::next, {}).scene, "lvl_Graveyard");
}

TEST_F(OldCrow, KilledBeyondTheArenaHeFallsInIt) {
    crow->object().setPosition(crow->spawnPoint + axis::right * 900.0f);  // where he turns
    crow->OnDeath();
    world.steps(20);
    EXPECT_LT(distance(crow->object().position(), crow->spawnPoint), 1);
}
