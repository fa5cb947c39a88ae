#include "game/platform/sdk/android/halvane_android_boards.h"

#include "game/platform/sdk/android/halvane_android_callbacks.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {

// --- Leaderboards

SdkTask<LeaderboardEntriesResult> HalvaneAndroidLeaderboard::GetTopEntries(const std::string& name,
                                                                           int maxEntries) {
    HvLog::Log("HalvaneAndroidLeaderboard GetTopEntries leaderboardName ", name, " maxEntries ",
               maxEntries);
    return callWithAnswer<HalvaneAndroidLeaderboardEntriesCallback>(hvgSdk, "getTopEntries", name,
                                                                    maxEntries);
}

SdkTask<LeaderboardEntriesResult> HalvaneAndroidLeaderboard::GetMoreEntries(
    const std::string& name, int maxEntries, const std::string& cursor, FetchDirection direction) {
    HvLog::Log("HalvaneAndroidLeaderboard GetMoreEntries leaderboardName ", name, " maxEntries ",
               maxEntries, " cursor ", cursor);
    // The library wants the cursor before the count.
    return callWithAnswer<HalvaneAndroidLeaderboardEntriesCallback>(
        hvgSdk, "getMoreEntries", name, cursor, maxEntries, int(direction));
}

SdkTask<LeaderboardEntriesResult> HalvaneAndroidLeaderboard::GetEntriesAroundCurrentPlayer(
    const std::string& name, int maxEntries) {
    HvLog::Log("HalvaneAndroidLeaderboard GetEntriesAroundCurrentPlayer leaderboardName ", name,
               " maxEntries ", maxEntries);
    return callWithAnswer<HalvaneAndroidLeaderboardEntriesCallback>(
        hvgSdk, "getEntriesAroundCurrentPlayer", name, maxEntries);
}

SdkTask<LeaderboardEntryResult> HalvaneAndroidLeaderboard::GetCurrentPlayerEntry(
    const std::string& name) {
    HvLog::Log("HalvaneAndroidLeaderboard GetCurrentPlayerEntry leaderboardName ", name);
    return callWithAnswer<HalvaneAndroidLeaderboardEntryCallback>(hvgSdk, "getCurrentPlayerEntry",
                                                                  name);
}

SdkTask<LeaderboardInfoResult> HalvaneAndroidLeaderboard::GetLeaderboardInfo(
    const std::string& name) {
    HvLog::Log("HalvaneAndroidLeaderboard GetLeaderboardInfo leaderboardName ", name);
    return callWithAnswer<HalvaneAndroidLeaderboardInfoCallback>(hvgSdk, "getLeaderboardInfo",
                                                                 name);
}

// --- Stats

void HalvaneAndroidStats::SubmitStat(const Halvane::Stats::StatItem& statItem) {
    HvLog::Log("HalvaneAndroidStats SubmitStat: ");
    hvgSdk.call("submitStat", statItem.name, statItem.value);
}

SdkTask<Stats::SubmitStatResult> HalvaneAndroidStats::SubmitStatNow(
    const Halvane::Stats::StatItem& statItem) {
    HvLog::Log("HalvaneAndroidStats SubmitStatNow");
    return callWithAnswer<HalvaneAndroidSubmitStatCallback>(hvgSdk, "submitStatNow", statItem.name,
                                                            statItem.value);
}

SdkTask<Stats::AggregatedStatResult> HalvaneAndroidStats::GetAggregatedStat(
    const std::string& statName) {
    HvLog::Log("HalvaneAndroidStats GetAggregatedStat  statName: ", statName);
    return callWithAnswer<HalvaneAndroidGetAggregatedStatCallback>(hvgSdk, "getAggregatedStat",
                                                                   statName);
}

}  // namespace Halvane
