#pragma once
#include "engine/engine.h"
#include "game/platform/sdk/social.h"

/// Tries out the service's stats and leaderboards by hand. Its fields, texts and the row that is
/// copied for each entry are found in the scene by their names.
class LeaderboardsPanel : public Component {
public:
    std::vector<Ref<SceneObject>> resultRows;  // those that are shown

    void onSubmitStat();
    void onSubmitStatNow();
    void onGetAggregatedStat();
    void getTopEntries();
    void getPlayerSurroundingEntries();
    void getMoreEntriesBeforeSubmit() { getMoreEntries(Halvane::FetchDirection::Before); }
    void getMoreEntriesAfterSubmit() { getMoreEntries(Halvane::FetchDirection::After); }
    void getCurrentPlayerEntry();
    void getInfo();
    void exit();

    void onStart() override;

private:
    using Entries = Halvane::SdkTask<Halvane::LeaderboardEntriesResult>;
    void getMoreEntries(Halvane::FetchDirection direction);
    /// Not every service has everything.
    void attempt(const std::function<void()>& request);
    Routine showEntries(Entries task);
    Routine showSubmitted(Halvane::SdkTask<Halvane::Stats::SubmitStatResult> task);
    Routine showAggregated(Halvane::SdkTask<Halvane::Stats::AggregatedStatResult> task);
    Routine showOwnEntry(Halvane::SdkTask<Halvane::LeaderboardEntryResult> task);
    Routine showInfo(Halvane::SdkTask<Halvane::LeaderboardInfoResult> task);
    void clearResultRows();
    void showMessage(const std::string& message);
    void renderEntries(const Halvane::LeaderboardEntryPage& page);
    Halvane::Stats::StatItem stat() const;
};
