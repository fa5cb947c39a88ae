#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "engine/data/data_folder.h"
#include "game/core/game_save.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/platform_manager.h"
#include "tests/support/test_world.h"

// The parent never saves anything itself: a thread that it had would be missing in its children.

namespace {

constexpr int kills = 200;
constexpr const char* counter = "rounds";

/// The game from its start on, saving all the time. Tells the number of every save that has been
/// stored.
void playForEver(const std::filesystem::path& folder, int report) {
    data::setFolder(folder);
    if (!data::claimFolder()) return;
    TestWorld world;
    HalvanePluginManager::hasProfile = true;
    PlatformManager::Instance();
    HalvaneSaveGame::Init();
    while (!HalvaneSaveGame::IsInitialized) world.frames(1);

    GameSave save("slot1");
    save.Load(false);
    for (int key = 0; key < 500; ++key) save.SetKeyState(text::join("key", key), true);
    while (true) {
        save.AddToCountKey(counter, 1);
        save.Save();
        world.log.forget();
        while (!world.log.has("Cloud dictionary save success.")) world.frames(1);
        const int number = save.GetCountKey(counter);
        if (write(report, &number, sizeof number) != sizeof number) return;
    }
}

/// The last number that was told before the process was killed, some milliseconds after its first.
int lastToldBeforeKill(const std::filesystem::path& folder, int microseconds) {
    int ends[2];
    if (pipe(ends) != 0) return 0;
    const pid_t game = fork();
    if (game == 0) {
        if (!std::freopen("/dev/null", "w", stdout)) _exit(1);
        playForEver(folder, ends[1]);
        _exit(1);
    }
    close(ends[1]);
    pollfd first{ends[0], POLLIN, 0};
    poll(&first, 1, 60'000);
    usleep(useconds_t(microseconds));
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    int last = 0;
    while (read(ends[0], &last, sizeof last) == sizeof last) {
    }
    close(ends[0]);
    return last;
}

int storedCount(const std::filesystem::path& folder) {
    const std::string content = data::read(folder / "slots" / "SLOT1").value_or("");
    const auto record = GameSave::GameSaveData::FromBytes(
        std::vector<std::uint8_t>(content.begin(), content.end()));
    EXPECT_EQ(record.boolKeys.size(), 500u);
    return record.intKeys.at(0).value;
}

}  // namespace

TEST(KilledGame, LosesNothingThatWasStored) {
    const TemporaryFolder folder;
    std::mt19937 random(1);
    int stored = 0;
    for (int i = 0; i < kills; ++i) {
        const int told = lastToldBeforeKill(folder.path, int(random() % 8000));
        ASSERT_GT(told, stored) << "the game didn't go on from what it had";
        stored = storedCount(folder.path);
        // The save under way may have been completed, too.
        ASSERT_GE(stored, told);
        ASSERT_LE(stored, told + 1);
        const std::filesystem::directory_iterator files(folder.path / "slots");
        ASSERT_LE(std::distance(begin(files), end(files)), 2)
            << "the slot, and the last one's half";
    }
}
