/*
 * Runs whole Applications from start to end: to see that the seed decides the last picture, and
 * that a start scene that can't be opened gives the exit code 1.
 */
#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/core/assets.h"
#include "game/ui/title/setup_scene.h"
#include "tests/support/test_world.h"

/// Walks, blows, bodies and sparks: the last picture shows whether all chances were the same.
TEST(RunWithASeed, RepeatsToTheLastPixel) {
    const TemporaryFolder folder;
    const auto lastPicture = [&](std::uint64_t seed) {
        Options options;
        options.seed = seed;
        options.seconds = 4;
        options.dataFolder = folder.path;
        options.picture = folder.path / "last.png";
        EXPECT_EQ(Application(options).run("examples/sparring_yard"), 0);
        // The runs share one picture file, so its content is taken out before the next run writes
        // over it.
        return assets::read(options.picture).value();
    };
    const std::string first = lastPicture(7);
    EXPECT_TRUE(first == lastPicture(7));
    EXPECT_FALSE(first == lastPicture(8));
}

TEST(StartScene, ThatCantOpenEndsTheRunAsAFailure) {
    const TemporaryFolder folder;
    Options options;
    options.headless = true;
    options.seconds = 20;
    options.dataFolder = folder.path;
    SetupScene::nextScene = "nowhere";
    EXPECT_EQ(Application(options).run("_Setup_scene"), 1);
    // nextScene is static and would carry "nowhere" into later tests of the same process.
    SetupScene::nextScene = SetupScene::titleScreen;
}
