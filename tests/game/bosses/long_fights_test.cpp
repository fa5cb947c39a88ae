/*
 * Whole boss fights run in real levels for two minutes of game time, at a low and a high frame
 * rate, to find a boss who gets stuck. A table says where each fight is, and the fixture opens the
 * level and leads the player there. In each frame the loop looks up the living boss, sets his
 * health by the time gone and checks how long he has been in one state. On timers of their own the
 * player jumps about and strikes, and for some bosses the running clip is cut off. Fifteen seconds
 * without a change of state fail the test.
 */
#include "engine/animation/animator.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "tests/game/bosses/boss_level.h"

namespace {

struct Fight {
    const char* name;
    const char* scene;
    // The first one in this order who is alive and near is the boss. FatFrog has his turn when no
    // King is left.
    std::vector<std::string_view> bosses;  // one after the other
    Vec3 centre;
    float radius;
    std::vector<Vec3> way = {};  // to where the fight begins
};

// Lets a failing test print the name of the fight instead of its raw bytes.
std::ostream& operator<<(std::ostream& stream, const Fight& fight) { return stream << fight.name; }

// Fights in the same level against a boss of the same name are told apart by their centre. Throne,
// Pots, Grove and Snow lie at x 214, 254, 294 and 334, just as far apart as the search for the
// boss reaches.
const Fight fights[] = {
    {"ForestMother", "lvl_ForestEdge", {"ForestMother"}, {137, 0, -13}, 9, {{137, 0, -23}}},
    {"Gravedigger", "lvl_Crypt", {"Gravedigger"}, {13.5f, 0, -36}, 5, {{10, 0, -32}}},
    {"FlowerBoss", "lvl_Forest", {"FlowerBoss"}, {170, 0, -18.5f}, 10, {{170, 0, -32}}},
    {"Witch", "lvl_Forest", {"Witch"}, {253, 0, -17}, 13, {{253, 0, -29}}},
    {"Frogs", "lvl_Swamp", {"King", "FatFrog"}, {26, 0.8f, -26.4f}, 7, {{26, 0.8f, -38}}},
    {"Redeemer", "lvl_Fortress", {"Redeemer"}, {147.5f, 0, -15}, 10, {{147.5f, 0, -26}}},
    {"GiantKnight", "lvl_Mountaintops", {"Knight"}, {23, 5, -46}, 6, {{30, 5, -46}}},
    {"Yeti", "lvl_Mountaintops", {"Yeti"}, {30, 8, -17}, 9, {{21, 8, -17}}},
    {"Grandmother",
     "lvl_Mansion",
     {"Grandma"},
     {28.5f, 1.5f, -15.5f},
     7,
     {{28.5f, 1.5f, -29.6f}, {28.5f, 1.5f, -22}}},
    {"LordOfWalls", "lvl_Mansion", {"Lord"}, {146.5f, 0, -13.5f}, 11, {{133, 0, -9.5f}}},
    {"SilentServant", "examples/silent_servant", {"Servant"}, {0, 0, 8}, 10},
    {"OldCrow",
     "lvl_HallOfDoors_BOSSFIGHT",
     {"OldCrow"},
     {22, 0, -15},
     9,
     {{22, 0, -24}, {22, 0, -21}}},
    {"LordOfDoors", "examples/lord_of_doors", {"Lord"}, {0, 0, 8}, 11},
    // His gauntlet: the throne, the pots, the forest, the snow, and the last stand
    {"Throne", "lvl_HallOfDoors_BOSSFIGHT", {"Lord"}, {214, 0, -69}, 9, {{212, 0, -72}}},
    {"Pots", "lvl_HallOfDoors_BOSSFIGHT", {"Lord"}, {254, 0, -69}, 9, {{252, 0, -75}}},
    {"Grove", "lvl_HallOfDoors_BOSSFIGHT", {"Lord"}, {294, 0, -69}, 9, {{292, 0, -75}}},
    {"Snow", "lvl_HallOfDoors_BOSSFIGHT", {"Lord"}, {334, 0, -69}, 9, {{332, 0, -75}}},
    {"LastStand",
     "lvl_HallOfDoors_BOSSFIGHT",
     {"Fists", "Lord"},
     {214, 0, -10},
     9,
     {{214, 0, -17}}},
};

/// The real levels, and in them somebody who can't be beaten, is now here and now there, strikes all
/// around him and shoots at the boss.
class LongFight : public testing::TestWithParam<std::tuple<Fight, int>>, protected BossLevel {
protected:
    LongFight() {
        open(fight.scene);
        player->SetGodMode(true);
        // A hundred steps at each place give the level time to notice the player, so the order of
        // the places matters.
        for (const Vec3& place : fight.way) {
            player->SetPosition(place);
            world.steps(100);
        }
    }
    // Takes a brain by its object's name, if it is switched on, alive and near the centre. Returns
    // null between two bosses or when he is hidden, so callers have to expect that.
    AI_Brain* boss() const {
        constexpr float around = 40;  // others are called like him
        for (const std::string_view name : fight.bosses)
            for (const Ref<AI_Brain>& one : AI_Brain::brainList)
                if (one && one->object().name == name && one->object().isOnInScene() &&
                    one->IsAlive() && distance(one->object().position(), fight.centre) < around)
                    return one.get();
        return nullptr;
    }
    /// Every other time beside him.
    void move(const AI_Brain* boss) {
        Vec3 way = direction(chance().range(0.0f, 360.0f)) * chance().range(0.0f, fight.radius);
        if (boss && chance().range(0, 2) == 0)
            way = flat(boss->object().position() - fight.centre) + unit(way) * 2.5f;
        // Cut to the radius, because a place beside the boss can lie outside. If he is 8 from the
        // centre and the player comes 2.5 further out, 10.5 becomes 9 in an arena of radius 9.
        player->SetPosition(fight.centre + unit(way) * std::min(length(way), fight.radius));
        player->HealToFull();
    }
    // Hits the boss at whatever distance, as if shot, and others within six units on the flat. The
    // player himself is left out.
    void strike(const AI_Brain* boss) {
        constexpr float reach = 6, damage = 4;
        const Vec3 here = player->object().position();
        const std::vector<Damageable*> all = world.all<Damageable>();
        // A blow can destroy others in the list. References turn null then, where plain pointers
        // would dangle, so each one is tested before use.
        for (const Ref<Damageable>& one : std::vector<Ref<Damageable>>(all.begin(), all.end())) {
            const Vec3 there = one ? one->object().position() : here;
            if (!one || !one->IsAlive() || &one->object() == &player->object()) continue;
            const bool isShot = boss && &one->object() == &boss->object();
            if (isShot || length(flat(there - here)) < reach)
                one->ReceiveDamage({.damage = damage, .from = here, .at = there});
        }
    }
    /// Whatever he is at, his animator goes back to where it was at first.
    void cutOffClip(const AI_Brain& boss) {
        // Remembered at the first cut and used for the later ones, too.
        if (firstPose.empty()) firstPose = boss.anim->currentState();
        boss.anim->play(firstPose);
    }
    void fightOn(bool cutsOffClips);
    /// So that he goes through all his phases, and is never beaten.
    static void setHealth(const AI_Brain& boss, float left) {
        auto* health = boss.object().get<Damageable>();
        const auto* lord = boss.object().get<DamageableLordOfDoors>();
        // The lord of doors counts from other values than his maxHealth and has a threshold of his
        // own, so he stays five above that. The others stay at five or more.
        const float most = lord ? lord->startHp : health->maxHealth;
        const float least = (lord ? lord->lowHpThreshold : 0) + 5;
        // If most were below least, the range would be upside down. With a maxHealth of 3 both
        // ends become 5.
        health->SetHealth(blend(least, std::max(most, least), left));
    }

    const Fight fight = std::get<0>(GetParam());
    // Bound to the static reference and not to the player of the moment. It is made before the
    // level is opened and still shows the player who comes with it.
    const Ref<PlayerGlobal>& player = PlayerGlobal::instance;
    std::string firstPose;
};

// Gives names such as YetiAt20. The test library wants them unique and made of letters, digits and
// underscores.
std::string nameOf(const testing::TestParamInfo<LongFight::ParamType>& test) {
    const auto& [fight, rate] = test.param;
    return text::join(fight.name, "At", rate);
}

void LongFight::fightOn(bool cutsOffClips) {
    constexpr float length = 120, pause = 1.5f, blowsEvery = 0.4f, tooLong = 15;  // seconds
    constexpr float cutsEvery = 3.7f;
    const float frame = 1 / float(std::get<1>(GetParam()));
    // The first cut comes after 3.7 seconds, while the move and the blow are due at once.
    float untilMove = 0, untilBlow = 0, untilCut = cutsEvery, inState = 0;
    Ref<AI_Brain> last;
    AI_Brain::AIState state{};
    for (float time = 0; time < length; time += frame) {
        AI_Brain* now = boss();
        // Another boss or another state starts the count again. While nobody is there it goes on,
        // so a boss who stays away too long fails as well.
        if (last != now || (now && now->state != state)) inState = 0;
        last = now;
        if (now) {
            state = now->state;
            // Overrides in each frame what the blows have taken. His health sinks with time from
            // the top to the least, and he passes his phases at the same pace at both frame rates.
            setHealth(*now, 1 - time / length);
        }
        inState += frame;
        ASSERT_LT(inState, tooLong)
            << "after " << time << " s: " << (now ? enumName(state) : "he is gone");
        if (countDown(untilMove, frame) || time == 0) {
            untilMove = pause;
            move(now);
        }
        if (countDown(untilBlow, frame) || time == 0) {
            untilBlow = blowsEvery;
            strike(now);
        }
        // The countdown comes last in the condition, so it stands still while there is no boss.
        if (cutsOffClips && now && countDown(untilCut, frame)) {
            untilCut = cutsEvery;
            cutOffClip(*now);
        }
        world.frame(frame);
    }
}

/// The bosses whose moves wait for their clips.
class CutOffClips : public LongFight {};

// Picks from the table by name and keeps its order. A name that isn't in the table would be left
// out without a word.
std::vector<Fight> waiting() {
    constexpr std::string_view names[] = {"Gravedigger", "Redeemer",      "Yeti",
                                          "Grandmother", "SilentServant", "OldCrow"};
    std::vector<Fight> some;
    std::ranges::copy_if(fights, std::back_inserter(some), [&](const Fight& fight) {
        return std::ranges::find(names, fight.name) != std::end(names);
    });
    return some;
}

}  // namespace

TEST_P(LongFight, NeverComesToAStandstill) { fightOn(false); }
TEST_P(CutOffClips, KeepNobodyFromGoingOn) { fightOn(true); }

// Eighteen fights at two rates make 36 tests. At 20 frames a second a frame lasts 0.05 seconds, at
// 144 about 0.007.
INSTANTIATE_TEST_SUITE_P(AtAnyRate, LongFight,
                         testing::Combine(testing::ValuesIn(fights), testing::Values(20, 144)),
                         nameOf);

INSTANTIATE_TEST_SUITE_P(AtAnyRate, CutOffClips,
                         testing::Combine(testing::ValuesIn(waiting()), testing::Values(20, 144)),
                         nameOf);
