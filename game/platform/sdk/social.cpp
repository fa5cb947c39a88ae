/*
 * Forms the game's side of players, leaderboards and stats. The constructors turn the service's
 * loosely filled answers into types whose required parts are present, and the static methods pass
 * each request on to the implementation that SdkProvider holds. A status is copied as it came even
 * where the data beside it is dropped as incomplete, so callers have to test the optional as well
 * as the status. Nothing is cached here: each request asks for the implementation again, and the
 * first may be what chooses it.
 */
#include "game/platform/sdk/social.h"

#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {
namespace {

/// A stat without a name says nothing.
std::optional<Stats::StatItem> known(
    const std::optional<SerializableStatModels::SerializedStatItem>& plain) {
    // Only the name decides; a value of 0 is kept like any other.
    if (!plain || !plain->name || plain->name->empty()) return std::nullopt;
    return Stats::StatItem{*plain->name, plain->value};
}

}  // namespace

// --- What the service answers

LeaderboardEntry::LeaderboardEntry(const SerializableLeaderboardsModels::LeaderboardEntry& plain)
    : position(plain.position), rank(plain.rank), score(plain.score) {
    // Without an identity the entry keeps its position, rank and score, and its player id stays
    // empty.
    if (!plain.playerIdentity) return;
    playerIdentity.playerId = plain.playerIdentity->playerId;
    // An empty handle counts as a missing one, so a handle that is set here has text in it.
    if (plain.playerIdentity->handle && !plain.playerIdentity->handle->empty())
        playerIdentity.handle = plain.playerIdentity->handle;
}

LeaderboardEntriesResult::LeaderboardEntriesResult(
    LeaderboardStatus status,
    const std::optional<SerializableLeaderboardsModels::LeaderboardEntryPage>& plain)
    : status(status) {
    // All or nothing: a page that lacks a cursor or the list is dropped whole, while an empty list
    // or an empty cursor passes. Status Ok with no endCursor therefore gives an Ok result without
    // a page.
    if (!plain || !plain->startCursor || !plain->endCursor || !plain->leaderboardEntries) return;
    page = {*plain->startCursor,
            *plain->endCursor,
            plain->hasMoreBeforeStart,
            plain->hasMoreAfterEnd,
            {}};
    // Entries without an identity aren't skipped: three in the answer give three in the page.
    for (const auto& entry : *plain->leaderboardEntries)
        page->leaderboardEntries.emplace_back(entry);
}

LeaderboardEntryResult::LeaderboardEntryResult(
    const SerializableLeaderboardsModels::LeaderboardEntryResult& plain)
    : status(plain.status) {
    // Stricter than the page above: an entry without an identity is left out altogether, even if
    // it has a rank and a score.
    if (plain.entry && plain.entry->playerIdentity) entry = LeaderboardEntry(*plain.entry);
}

LeaderboardInfoResult::LeaderboardInfoResult(
    const SerializableLeaderboardsModels::LeaderboardInfoResult& plain)
    : status(plain.status) {
    // Only a missing name drops the info; an empty one passes, unlike with stats.
    if (plain.leaderboardInfo && plain.leaderboardInfo->name)
        leaderboardInfo = {plain.leaderboardInfo->count, *plain.leaderboardInfo->name};
}

// The two stats are judged separately, so one can be missing while the other is there.
Stats::SubmitStatResult::SubmitStatResult(
    const SerializableStatModels::SerializedSubmitStatResponse& plain)
    : status(plain.status),
      submittedStat(known(plain.submittedStat)),
      aggregatedStat(known(plain.aggregatedStat)) {}

Stats::AggregatedStatResult::AggregatedStatResult(
    const SerializableStatModels::SerializedAggregatedStatResult& plain)
    : status(plain.status), aggregatedStat(known(plain.aggregatedStat)) {}

// --- What the game asks

std::optional<PlayerIdentity> HalvanePlayerIdentity::GetCurrentPlayer() {
    // Answers directly, where the other queries give a task to poll.
    return SdkProvider::GetSdk().GetCurrentPlayer();
}
SdkTask<GetPlayerIdentitiesResult> HalvanePlayerIdentity::GetPlayerIdentities(
    const std::vector<std::string>& playerIds) {
    return SdkProvider::GetSdk().GetPlayerIdentities(playerIds);
}

SdkTask<LeaderboardEntriesResult> Leaderboards::GetTopEntries(const std::string& leaderboardName,
                                                              int maxEntries) {
    // What GetLeaderboards returns is used without a test, here and in the methods below, so an
    // implementation has to supply it.
    return SdkHolder::hvsdk().GetLeaderboards()->GetTopEntries(leaderboardName, maxEntries);
}
SdkTask<LeaderboardEntriesResult> Leaderboards::GetMoreEntries(const std::string& leaderboardName,
                                                               int maxEntries,
                                                               const std::string& cursor,
                                                               FetchDirection direction) {
    return SdkHolder::hvsdk().GetLeaderboards()->GetMoreEntries(leaderboardName, maxEntries, cursor,
                                                                direction);
}
SdkTask<LeaderboardEntriesResult> Leaderboards::GetEntriesAroundCurrentPlayer(
    const std::string& leaderboardName, int maxEntries) {
    return SdkHolder::hvsdk().GetLeaderboards()->GetEntriesAroundCurrentPlayer(leaderboardName,
                                                                               maxEntries);
}
SdkTask<LeaderboardEntryResult> Leaderboards::GetCurrentPlayerEntry(
    const std::string& leaderboardName) {
    return SdkHolder::hvsdk().GetLeaderboards()->GetCurrentPlayerEntry(leaderboardName);
}
SdkTask<LeaderboardInfoResult> Leaderboards::GetLeaderboardInfo(
    const std::string& leaderboardName) {
    return SdkHolder::hvsdk().GetLeaderboards()->GetLeaderboardInfo(leaderboardName);
}

void Stats::SubmitStat(const StatItem& statItem) {
    // No status comes back from this one; a caller who needs the outcome uses SubmitStatNow.
    SdkHolder::hvsdk().GetStats()->SubmitStat(statItem);
}
SdkTask<Stats::SubmitStatResult> Stats::SubmitStatNow(const StatItem& statItem) {
    return SdkHolder::hvsdk().GetStats()->SubmitStatNow(statItem);
}
SdkTask<Stats::AggregatedStatResult> Stats::GetAggregatedStat(const std::string& statName) {
    return SdkHolder::hvsdk().GetStats()->GetAggregatedStat(statName);
}

}  // namespace Halvane
