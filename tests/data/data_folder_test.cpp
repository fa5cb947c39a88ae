/*
 * Checks with real files, links and processes how data gets to disk and back. The tests of
 * data::write look at what stands in the folder afterwards, also when a write fails, goes through
 * a link or meets the leftovers of a process that has ended. Preferences are stored in whatever
 * folder data::setFolder named last. That choice is shared by the whole program, so a test names
 * its own temporary folder before it claims one or touches a preference.
 */
#include "engine/data/data_folder.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <set>

#include "engine/data/preferences.h"
#include "tests/support/test_world.h"

namespace {

TEST(DataFolder, AWriteThatFailsLeavesTheOldContent) {
    const TemporaryFolder folder;
    LogWatch log;
    const auto file = folder.path / "slots" / "SLOT1";
    ASSERT_TRUE(data::write(file, "old"));
    // Where the new content would stand first, there is something in the way.
    const auto inTheWay = text::join(file.string(), '.', ::getpid(), ".new/full");
    // The subfolder keeps the obstacle from being removed as an empty folder could be. The name
    // has to carry this process's own id, because that is the name its writes use.
    std::filesystem::create_directories(inTheWay);
    EXPECT_FALSE(data::write(file, "new"));
    EXPECT_FALSE(data::write(file, "new")) << "said once";
    EXPECT_EQ(data::read(file), "old");
    EXPECT_EQ(log.errors().size(), 1u);
    EXPECT_EQ(data::read(folder.path / "missing"), std::nullopt);
    EXPECT_EQ(data::read(folder.path), std::nullopt);
}

TEST(DataFolder, ALinkStaysOne) {
    const TemporaryFolder folder;
    ASSERT_TRUE(data::write(folder.path / "there" / "SLOT1", "old"));
    std::filesystem::create_symlink(folder.path / "there" / "SLOT1", folder.path / "SLOT1");
    EXPECT_TRUE(data::write(folder.path / "SLOT1", "new"));
    // Moving a finished file over the link's own name would replace the link and leave "old" in
    // the file behind it.
    EXPECT_TRUE(std::filesystem::is_symlink(folder.path / "SLOT1"));
    EXPECT_EQ(data::read(folder.path / "there" / "SLOT1"), "new");
}

TEST(DataFolder, BelongsToOneRunOfTheGame) {
    const TemporaryFolder folder;
    data::setFolder(folder.path);
    EXPECT_TRUE(data::claimFolder());
    EXPECT_TRUE(data::claimFolder()) << "the same run";
    const pid_t other = ::fork();
    // The child reports through its exit code, 1 for a refused claim. With _exit it runs no
    // destructors, so it can't delete the folder the parent still uses.
    if (other == 0) ::_exit(data::claimFolder() ? 0 : 1);
    int status = 0;
    ::waitpid(other, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 1);
}

TEST(DataFolder, AWriteSweepsUpWhatAKilledGameHasLeft) {
    const TemporaryFolder folder;
    // Once the child has ended and been waited for, its id belongs to no running process. Without
    // the wait it would still be listed as a zombie.
    const pid_t gone = ::fork();
    if (gone == 0) ::_exit(0);
    ::waitpid(gone, nullptr, 0);
    const auto names = [&] {
        std::set<std::string> found;
        for (const auto& one : std::filesystem::directory_iterator(folder.path / "slots"))
            found.insert(one.path().filename().string());
        return found;
    };
    const std::string half = text::join("SLOT1.", gone, ".new"),
                      running = text::join("SLOT1.", ::getppid(), ".new"),
                      anotherOnes = text::join("SLOT2.", gone, ".new");
    std::filesystem::create_directories(folder.path / "slots");
    for (const std::string& name : {half, running, anotherOnes, std::string("SLOT1.my.new")})
        std::ofstream(folder.path / "slots" / name) << "half";
    data::setFolder(folder.path);
    ASSERT_TRUE(data::claimFolder());
    EXPECT_EQ(names().size(), 4u) << "until there is something newer";
    ASSERT_TRUE(data::write(folder.path / "slots" / "SLOT1", "new"));
    // Only the leftover of SLOT1 whose process is gone disappears. The parent process still runs,
    // SLOT2 wasn't written, and "my" is no process id.
    EXPECT_EQ(names(), (std::set<std::string>{"SLOT1", running, anotherOnes, "SLOT1.my.new"}));
}

TEST(DataFolder, NamesThatLeadElsewhereAreNotPlain) {
    EXPECT_TRUE(data::isPlainName("SLOT1"));
    for (const char* name : {"", ".", "..", "../SLOT1", "/etc/passwd", "a\\b", "c:x"})
        EXPECT_FALSE(data::isPlainName(name)) << name;
}

TEST(Preferences, OutliveTheProcessAndSurviveABrokenFile) {
    const TemporaryFolder first, second;
    LogWatch log;
    data::setFolder(first.path);
    preferences::set("SwapSticks", 1);
    preferences::set("Bindings", "abc");
    data::setFolder(second.path);
    EXPECT_FALSE(preferences::has("SwapSticks"));
    data::setFolder(first.path);
    EXPECT_EQ(preferences::getInt("SwapSticks"), 1);
    EXPECT_EQ(preferences::getInt("Bindings", 7), 7);
    EXPECT_EQ(log.errors(),
              std::vector<std::string>{
                  "preferences.json: Bindings: expected a whole number, found a text"});

    // Going to the other folder first means that the damaged file has to be read afresh on the way
    // back.
    data::setFolder(second.path);
    EXPECT_FALSE(preferences::has("SwapSticks"));
    data::write(first.path / "preferences.json", R"({"SwapSticks": )");
    data::setFolder(first.path);
    EXPECT_FALSE(preferences::has("SwapSticks"));
    preferences::set("SwapSticks", 0);
    EXPECT_TRUE(std::filesystem::exists(first.path / "preferences.json.broken"));
}

TEST(Preferences, KeepAsideWhatCantBeRead) {
    const TemporaryFolder folder;
    const LogWatch log;
    // A folder with contents under the file's name can't be read as a file. It has to be moved
    // aside whole, with what is in it.
    std::filesystem::create_directories(folder.path / "preferences.json/something");
    data::setFolder(folder.path);
    preferences::set("SwapSticks", 1);
    EXPECT_EQ(log.errors().size(), 1u);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "preferences.json.broken/something"));
    EXPECT_TRUE(data::read(folder.path / "preferences.json"));
}

}  // namespace
