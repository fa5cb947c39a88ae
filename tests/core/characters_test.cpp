/*
 * Checks that UTF-8 text is counted, indexed, walked and put in capitals by characters rather than
 * bytes.
 */
#include "engine/core/characters.h"

#include <gtest/gtest.h>

namespace {

TEST(Characters, CountAndPositionsAreThoseOfCharacters) {
    // The five characters take 1, 2, 3, 4 and 1 bytes, and the loop below has to step over all 11.
    const std::string text = "aé漢\U0001F5DD!";
    EXPECT_EQ(characters::count(text), 5);
    EXPECT_EQ(characters::at(text, 2), U'漢');
    EXPECT_EQ(characters::at(text, 4), U'!');
    EXPECT_EQ(characters::at(text, 5), 0u);
    std::string again;
    for (std::size_t at = 0; at < text.size();)
        characters::append(again, characters::next(text, at));
    EXPECT_EQ(again, text);
}

TEST(Characters, BrokenBytesCountOnceEachAndNothingReadsPastTheEnd) {
    for (const std::string broken :
         {"\x80", "\xC0\xAF", "\xE6\xBC", "\xED\xA0\x80", "\xF9\x80\x80\x80"}) {
        // Each broken byte becomes one U+FFFD, so an x put after them sits at the index that
        // equals their number.
        EXPECT_EQ(characters::count(broken), int(broken.size()));
        EXPECT_EQ(characters::at(broken, 0), 0xFFFDu);
        EXPECT_EQ(characters::at(broken + "x", int(broken.size())), U'x');
    }
}

TEST(Characters, CapitalsInEveryScript) {
    EXPECT_EQ(characters::upper("<sprite=3> łódź и ёж 漢"), "<SPRITE=3> ŁÓDŹ И ЁЖ 漢");
}

}  // namespace
