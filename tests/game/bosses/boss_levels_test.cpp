/*
 * Opens real levels and checks how their bosses treat a visitor: a beaten one stays silent, and a
 * sleeping one can't be shot from afar. Each case gets a Visit of its own, so neither the save nor
 * the world carries over to the next. The player is found through PlayerGlobal once the level is
 * open, and a boss through the list of brains.
 */
#include "engine/audio/audio.h"
#include "game/actors/damageable.h"
#include "tests/game/bosses/boss_level.h"

namespace {

/// A level as the player finds it on his arrival.
struct Visit : BossLevel {
    explicit Visit(const std::string& scene, const std::string& beatenKey = "") {
        // The key has to be in the save before the level opens, so that the level finds the boss
        // beaten from the start.
        if (!beatenKey.empty()) GameSave::currentSave->SetKeyState(beatenKey, true);
        open(scene);
    }
};

}  // namespace

/// Who comes back to the place of a fight hears the place, not the fight.
TEST(BossLevels, TheBeatenHaveNoTuneAnyMore) {
    const struct {
        const char *scene, *key, *tune;
        Vec3 place;
    } cases[] = {
        {"lvl_Mountaintops", "mountaintops_knight", "KnightBossStart", {30, 5, -46}},
        {"lvl_Mansion", "mansion_walls_lord", "WallsBossStart", {133, 0, -9.5f}},
    };
    for (const auto& one : cases)
        for (const bool beaten : {false, true}) {
            Visit visit(one.scene, beaten ? one.key : "");
            int tunes = 0;
            // Counts only the tune of this case, so other sounds of the level don't matter. An
            // unbeaten boss must start it exactly once.
            audio::posted.join(
                &PlayerGlobal::instance->object(),
                [&](std::string_view name, SceneObject*) { tunes += name == one.tune; });
            // Keeps the player alive through the 250 steps that he stands in the fight.
            PlayerGlobal::instance->SetGodMode(true);
            PlayerGlobal::instance->SetPosition(one.place);
            visit.world.steps(250);  // some are introduced first
            EXPECT_EQ(tunes, beaten ? 0 : 1) << one.tune << (beaten ? ", beaten" : "");
        }
}

TEST(BossLevels, NobodyIsShotInHisSleep) {
    const struct {
        const char *scene, *name;
    } cases[] = {{"lvl_ForestEdge", "ForestMother"},
                 {"lvl_Crypt", "Gravedigger"},
                 {"lvl_Forest", "FlowerBoss"},
                 {"lvl_Swamp", "King"},
                 {"lvl_Mountaintops", "Yeti"}};
    for (const auto& one : cases) {
        Visit visit(one.scene);
        Damageable* boss = nullptr;
        // Refs in the list may be empty, so they are tested before the name is read.
        for (const Ref<AI_Brain>& brain : AI_Brain::brainList)
            if (brain && brain->object().name == one.name) boss = brain->object().get<Damageable>();
        ASSERT_TRUE(boss) << one.name;
        boss->ReceiveDamage({.damage = 1000,
                             .from = PlayerGlobal::instance->object().position(),
                             .type = Damageable::DamageType::Arrow});
        // The share is a fraction, so 1 means that the arrow with its 1000 damage took nothing at
        // all.
        EXPECT_EQ(boss->GetCurrentHealthPercent(), 1) << one.name;
    }
}
