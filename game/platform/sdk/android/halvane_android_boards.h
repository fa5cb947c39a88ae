#pragma once
#include "engine/java/java.h"
#include "game/platform/sdk/sdk_api.h"

// Leaderboards and stats of the service's Java library, `hvgSdk`.

namespace Halvane {

class HalvaneAndroidLeaderboard : public SdkApi::Leaderboards {
public:
    explicit HalvaneAndroidLeaderboard(java::Object hvgSdk) : hvgSdk(std::move(hvgSdk)) {}

    SdkTask<LeaderboardEntriesResult> GetTopEntries(const std::string& name,
                                                    int maxEntries) override;
    SdkTask<LeaderboardEntriesResult> GetMoreEntries(const std::string& name, int maxEntries,
                                                     const std::string& cursor,
                                                     FetchDirection direction) override;
    SdkTask<LeaderboardEntriesResult> GetEntriesAroundCurrentPlayer(const std::string& name,
                                                                    int maxEntries) override;
    SdkTask<LeaderboardEntryResult> GetCurrentPlayerEntry(const std::string& name) override;
    SdkTask<LeaderboardInfoResult> GetLeaderboardInfo(const std::string& name) override;

private:
    const java::Object hvgSdk;
};

class HalvaneAndroidStats : public SdkApi::Stats {
public:
    explicit HalvaneAndroidStats(java::Object hvgSdk) : hvgSdk(std::move(hvgSdk)) {}

    void SubmitStat(const Halvane::Stats::StatItem& statItem) override;
    SdkTask<Halvane::Stats::SubmitStatResult> SubmitStatNow(
        const Halvane::Stats::StatItem& statItem) override;
    SdkTask<Halvane::Stats::AggregatedStatResult> GetAggregatedStat(
        const std::string& statName) override;

private:
    const java::Object hvgSdk;
};

}  // namespace Halvane
