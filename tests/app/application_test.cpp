/*
 * Runs the whole application on a scene and checks its exit status, the picture it writes and the
 * work it does last when a hang-up signal ends it.
 */
#include "engine/app/application.h"

#include <gtest/gtest.h>

#include <csignal>

#include "tests/support/test_world.h"

TEST(Application, WritesAPictureOrAnswersThatItCouldNot) {
    const TemporaryFolder folder;
    Options options;
    options.seconds = 0.1;
    options.dataFolder = folder.path / "data";
    options.picture = folder.path / "last.png";
    EXPECT_EQ(Application(options).run("languages"), 0);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "last.png"));
    // The first run left a file of this name, so no folder can be there and the picture cannot be
    // written.
    options.picture = folder.path / "last.png/in_a_file.png";
    EXPECT_EQ(Application(options).run("languages"), 1);
}

/// The shell and the system both tell it.
TEST(Application, SavesWhenItsTerminalCloses) {
    // A hang-up ignored by the parent process would be inherited; this undoes it.
    std::signal(SIGHUP, SIG_DFL);
    const TemporaryFolder folder;
    Application application({.headless = true, .dataFolder = folder.path});
    application.firstWork = [] {
        // The second signal must not kill the program before it has saved.
        for (int i = 0; i < 2; ++i) std::raise(SIGHUP);
    };
    bool hasSaved = false;
    application.lastWork = [&] { return hasSaved = true; };
    // The shells' way to report a signal: 128 + 1 = 129.
    EXPECT_EQ(application.run("languages"), 128 + SIGHUP);
    EXPECT_TRUE(hasSaved);
}
