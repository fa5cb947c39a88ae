/*
 * Reads command lines into options and checks the values and the exit status. A result without
 * options means that the program should end with that status: 2 for a wrong line, 0 after a plea
 * for help.
 */
#include "engine/app/options.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// Puts the program's name in front, as main() receives it, so the tests list just the arguments.
std::optional<Options> read(std::vector<const char*> words, int& status) {
    words.insert(words.begin(), "veilgate");
    return readOptions(int(words.size()), words.data(), status);
}

TEST(Options, AreAllOptionalAndKeepTheirValues) {
    // No valid outcome, so the later check proves that reading sets it.
    int status = -1;
    const auto none = read({}, status);
    ASSERT_TRUE(none);
    EXPECT_FALSE(none->headless || none->seed || none->seconds);
    const auto all = read({"--headless", "--seed", "0", "--seconds", "1.5", "--data", "x"}, status);
    ASSERT_TRUE(all);
    EXPECT_EQ(status, 0);
    EXPECT_TRUE(all->headless);
    EXPECT_EQ(all->seed, 0u);  // a seed like any other
    EXPECT_EQ(all->seconds, 1.5);
    EXPECT_EQ(all->dataFolder, "x");
    EXPECT_EQ(read({"--headless", "veilgate://hall"}, status)->link, "veilgate://hall");
}

TEST(Options, WrongOnesEndTheProgram) {
    // Unknown words, missing or malformed values, and an option standing where a value belongs.
    const std::vector<const char*> wrong[] = {
        {"--fast"},          {"--seed"},     {"--seed", "7x"},
        {"--seconds", "-1"}, {"--data", ""}, {"--data", "--headless"},
        {"basin"},
    };
    for (const auto& words : wrong) {
        int status = 0;
        EXPECT_FALSE(read(words, status)) << words.front();
        EXPECT_EQ(status, 2) << words.front();
    }
    int status = -1;
    EXPECT_FALSE(read({"--help"}, status));
    EXPECT_EQ(status, 0);
}

}  // namespace
