/*
 * Holds the data and the entry points with which the game asks for players and leaderboards and
 * submits stats. Leaderboard and stat answers have two forms: the structs in the Serializable
 * namespaces take an answer with its gaps, and the structs outside are built from them by
 * constructors that drop what is incomplete. The queries that return a task are polled on the main
 * thread, and the result is read once the task is completed. Status and data are separate, so a
 * result with Ok can still lack its optional part.
 */
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/platform/sdk/sdk_task.h"

// Players, leaderboards and stats of the service.

namespace Halvane {

// --- Players

enum class RequestStatus {
    // A number has a meaning only within its own enum: 1001 is ErrorUnknownLeaderboard for
    // leaderboards, ErrorStatValueNotFound for stats, and has no name here.
    Ok = 0,
    ErrorUnknown = 1000,
    ErrorLimitExceeded = 1002,
    ErrorNetwork = 1003,
    ErrorPlatformNotInitialized = 1004
};
// Speaks of one player, where RequestStatus speaks of the whole request: an Ok request can hold a
// player who is NotFound.
enum class PlayerIdentityStatus { Ok = 0, NotFound = 1, Unavailable = 2 };

struct PlayerIdentity {
    // Empty in a leaderboard entry whose answer named no player.
    std::string playerId;
    std::optional<std::string> handle;  // how the player is called
};
struct PlayerIdentityResult {
    PlayerIdentityStatus status = PlayerIdentityStatus::Ok;
    // Has to be tested apart from the status: a default result is Ok and holds nobody.
    std::optional<PlayerIdentity> playerIdentity;
};
struct GetPlayerIdentitiesResult {
    RequestStatus status = RequestStatus::Ok;
    std::optional<std::string> description;
    // A task hands its result out as const, so a player is looked up with find or at; the map's
    // square brackets don't compile there.
    std::optional<std::map<std::string, PlayerIdentityResult>> identities;  // by player id
};

class HalvanePlayerIdentity {
public:
    static std::optional<PlayerIdentity> GetCurrentPlayer();
    // Several ids share one task, so their answers become available together.
    static SdkTask<GetPlayerIdentitiesResult> GetPlayerIdentities(
        const std::vector<std::string>& playerIds);
};

// --- Leaderboards

enum class LeaderboardStatus {
    Ok = 0,
    ErrorUnknown = 1000,
    ErrorUnknownLeaderboard = 1001,
    ErrorNetwork = 1003,
    ErrorPlatformNotInitialized = 1004,
    ErrorUserProfileNotSelected = 1005,
    ErrorInterruptedByProfileSwitch = 1006,
    ErrorIO = 1008,
    ErrorInternal = 1009,
    ErrorValidation = 1010,
    ErrorTimedOut = 1011,
    // The same 2000 is ErrorUnknownStat in Stats::StatsStatus, so a bare number can't be carried
    // from one enum to the other.
    ErrorEntryNotFound = 2000
};
// Says on which side of the cursor GetMoreEntries looks.
enum class FetchDirection { Before, After };

/// The service's answers as they arrive; anything may be missing.
namespace SerializableLeaderboardsModels {
struct LeaderboardPlayerIdentity {
    std::string playerId;
    std::optional<std::string> handle;
};
// The numbers aren't optional: one that was left unset is 0 and can't be told from a real 0.
struct LeaderboardEntry {
    int position = 0;
    int rank = 0;
    std::int64_t score = 0;
    std::optional<LeaderboardPlayerIdentity> playerIdentity;
};
// A page survives conversion only with both cursors and the list. The flags aren't checked, and
// one left unset says that there is no more.
struct LeaderboardEntryPage {
    std::optional<std::string> startCursor, endCursor;
    bool hasMoreBeforeStart = false, hasMoreAfterEnd = false;
    std::optional<std::vector<LeaderboardEntry>> leaderboardEntries;
};
// The count depends on the name: without a name the conversion drops both.
struct LeaderboardInfo {
    int count = 0;
    std::optional<std::string> name;
};
// Ok is the starting value, so whoever fills this after a failure has to set the status.
struct LeaderboardEntryResult {
    LeaderboardStatus status = LeaderboardStatus::Ok;
    std::optional<LeaderboardEntry> entry;
};
struct LeaderboardInfoResult {
    LeaderboardStatus status = LeaderboardStatus::Ok;
    std::optional<LeaderboardInfo> leaderboardInfo;
};
}  // namespace SerializableLeaderboardsModels

// Shares its name with the serialized struct, and the namespace tells them apart. Here the
// identity is a plain member, so it can be read without a test, though its id may be empty.
struct LeaderboardEntry {
    int position = 0;  // in the list that the service returned
    int rank = 0;      // on the board
    std::int64_t score = 0;
    PlayerIdentity playerIdentity;

    LeaderboardEntry() = default;
    // Explicit, so a raw entry doesn't turn into this one unnoticed; the page conversion calls it
    // through emplace_back.
    explicit LeaderboardEntry(const SerializableLeaderboardsModels::LeaderboardEntry& plain);
};
struct LeaderboardEntryPage {
    std::string startCursor, endCursor;  // the service's marks for GetMoreEntries
    bool hasMoreBeforeStart = false, hasMoreAfterEnd = false;
    std::vector<LeaderboardEntry> leaderboardEntries;
};
struct LeaderboardInfo {
    int count = 0;
    std::string name;
};
struct LeaderboardEntriesResult {
    LeaderboardStatus status = LeaderboardStatus::Ok;
    std::optional<LeaderboardEntryPage> page;  // only when the answer was complete

    LeaderboardEntriesResult() = default;
    // The status comes as an argument of its own because the serialized page has none, while the
    // entry and info answers carry theirs.
    LeaderboardEntriesResult(
        LeaderboardStatus status,
        const std::optional<SerializableLeaderboardsModels::LeaderboardEntryPage>& plain);
};
struct LeaderboardEntryResult {
    LeaderboardStatus status = LeaderboardStatus::Ok;
    // Also empty when the entry came without a player identity, whatever the status says.
    std::optional<LeaderboardEntry> entry;

    LeaderboardEntryResult() = default;
    explicit LeaderboardEntryResult(
        const SerializableLeaderboardsModels::LeaderboardEntryResult& plain);
};
struct LeaderboardInfoResult {
    LeaderboardStatus status = LeaderboardStatus::Ok;
    // Also empty when the board came without a name.
    std::optional<LeaderboardInfo> leaderboardInfo;

    LeaderboardInfoResult() = default;
    explicit LeaderboardInfoResult(
        const SerializableLeaderboardsModels::LeaderboardInfoResult& plain);
};

class Leaderboards {
public:
    static SdkTask<LeaderboardEntriesResult> GetTopEntries(const std::string& leaderboardName,
                                                           int maxEntries);
    // To go on from a page with hasMoreAfterEnd, pass its endCursor and After; for
    // hasMoreBeforeStart, its startCursor and Before.
    static SdkTask<LeaderboardEntriesResult> GetMoreEntries(const std::string& leaderboardName,
                                                            int maxEntries,
                                                            const std::string& cursor,
                                                            FetchDirection direction);
    static SdkTask<LeaderboardEntriesResult> GetEntriesAroundCurrentPlayer(
        const std::string& leaderboardName, int maxEntries);
    static SdkTask<LeaderboardEntryResult> GetCurrentPlayerEntry(
        const std::string& leaderboardName);
    static SdkTask<LeaderboardInfoResult> GetLeaderboardInfo(const std::string& leaderboardName);
};

// --- Stats

namespace SerializableStatModels {
// Declared ahead because each side needs the other: the constructors in Stats take these by
// reference, for which a declaration is enough, while the full structs hold a StatsStatus and can
// only follow the class.
struct SerializedSubmitStatResponse;
struct SerializedAggregatedStatResult;
}  // namespace SerializableStatModels

class Stats {
public:
    enum class StatsStatus {
        Ok = 0,
        ErrorUnknown = 1000,
        ErrorStatValueNotFound = 1001,
        ErrorNetwork = 1003,
        ErrorPlatformNotInitialized = 1004,
        ErrorUserProfileNotSelected = 1005,
        ErrorInterruptedByProfileSwitch = 1006,
        ErrorInternal = 1009,
        ErrorTimedOut = 1011,
        ErrorUnavailable = 1012,
        ErrorUnknownStat = 2000,
        ErrorArchivedStat = 2001
    };
    struct StatItem {
        std::string name;
        std::int64_t value = 0;
    };
    using AggregatedStat = StatItem;  // the service's sum of a stat

    struct SubmitStatResult {
        StatsStatus status = StatsStatus::Ok;
        std::optional<StatItem> submittedStat;
        std::optional<AggregatedStat> aggregatedStat;

        SubmitStatResult() = default;
        explicit SubmitStatResult(
            const SerializableStatModels::SerializedSubmitStatResponse& plain);
    };
    struct AggregatedStatResult {
        StatsStatus status = StatsStatus::Ok;
        std::optional<AggregatedStat> aggregatedStat;

        AggregatedStatResult() = default;
        explicit AggregatedStatResult(
            const SerializableStatModels::SerializedAggregatedStatResult& plain);
    };

    /// Handed over without an answer.
    static void SubmitStat(const StatItem& statItem);
    // The result has room for the submitted stat and for the sum; either is missing if it came
    // without a name.
    static SdkTask<SubmitStatResult> SubmitStatNow(const StatItem& statItem);
    static SdkTask<AggregatedStatResult> GetAggregatedStat(const std::string& statName);
};

namespace SerializableStatModels {
// A missing or empty name makes the whole stat vanish on conversion, whatever its value.
struct SerializedStatItem {
    std::optional<std::string> name;
    std::int64_t value = 0;
};
using SerializedAggregatedStat = SerializedStatItem;
struct SerializedSubmitStatResponse {
    Stats::StatsStatus status = Stats::StatsStatus::Ok;
    std::optional<SerializedStatItem> submittedStat;
    std::optional<SerializedAggregatedStat> aggregatedStat;
};
struct SerializedAggregatedStatResult {
    Stats::StatsStatus status = Stats::StatsStatus::Ok;
    std::optional<SerializedAggregatedStat> aggregatedStat;
};
}  // namespace SerializableStatModels

}  // namespace Halvane
