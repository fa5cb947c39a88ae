/*
 * Checks encoding and decoding against known pairs, and that decoding yields nothing for foreign
 * characters, misplaced padding or impossible lengths.
 */
#include "engine/core/base64.h"

#include <gtest/gtest.h>

TEST(Base64, GoesThereAndBackAndSaysWhatIsBroken) {
    // The last case ends in a zero byte, so its length is given.
    const std::pair<std::string, const char*> cases[] = {
        {"", ""},        {"f", "Zg=="},        {"fo", "Zm8="},
        {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {std::string("\xff\xfe\0", 3), "//4A"},
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(base64::encode(bytes), text);
        EXPECT_EQ(base64::decode(text), bytes) << text;
    }
    EXPECT_EQ(base64::decode("Zm8"), "fo") << "the padding may be missing";
    for (const char* broken : {"A", "Zm9v!", "Zm 9v", "=", "Zg=", "Zg==Zg==", "Z===", "Zm9v="})
        EXPECT_FALSE(base64::decode(broken)) << broken;
}
