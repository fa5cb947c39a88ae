#include "engine/app/application.h"

#include <gtest/gtest.h>

#include "tests/support/test_world.h"

TEST(Application, WritesAPictureOrAnswersThatItCouldNot) {
    const TemporaryFolder folder;
    Options options;
    options.seconds = 0.1;
    options.dataFolder = folder.path / "data";
    options.picture = folder.path / "last.png";
    EXPECT_EQ(Application(options).run("languages"), 0);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "last.png"));
    options.picture = folder.path / "last.png/in_a_file.png";
    EXPECT_EQ(Application(options).run("languages"), 1);
}
