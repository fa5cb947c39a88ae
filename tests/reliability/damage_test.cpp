/*
 * Feeds thousands of randomly cut and overwritten copies of a real dialogue table to SplitCSV and
 * checks that the text it keeps never outgrows the text it was given.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/core/assets.h"
#include "game/core/dialogue_manager.h"
#include "tests/support/test_world.h"

/// Whatever happened to the text table, it is read to its end and keeps no more than it held.
TEST(TextTable, SurvivesAnyDamage) {
    TestWorld world;
    DialogueManager& texts = world.make<DialogueManager>();
    const std::string whole =
        assets::read(assets::find("text", "dialogue", ".csv")).value().substr(0, 4000);
    constexpr std::string_view separators = "\"@,\n\r";
    std::mt19937 random(1);
    for (int i = 0; i < 3000; ++i) {
        // The added one makes the length at least 1, so the remainders by table.size() below never
        // divide by zero.
        std::string table = whole.substr(0, random() % whole.size() + 1);
        for (int flips = int(random() % 20); flips > 0; --flips)
            table[random() % table.size()] =
                random() % 2 ? separators[random() % separators.size()] : char(random());
        // Empties what the round before left, so that kept counts the lines of this table alone.
        texts.speechChains.clear();
        texts.SplitCSV(table);
        std::size_t kept = 0;
        for (const auto& [id, speech] : texts.speechChains)
            for (const auto& block : speech.block)
                for (const std::string& line : block ? block->lines : std::vector<std::string>())
                    kept += line.size();
        ASSERT_LE(kept, table.size());
        world.log.forget();
    }
}
