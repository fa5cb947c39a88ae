#pragma once
#include "engine/java/java.h"
#include "game/platform/sdk/sdk_api.h"

namespace Halvane {

/// Turns what the service's Java library answers into the game's records. A null answer is an
/// unknown error.
class HalvaneJavaConverter {
public:
    using Object = java::Object;
    static SdkApi::CrashReporterConfig ToCrashReporterConfig(const Object& config);
    static LeaderboardEntriesResult ToLeaderboardEntriesResult(const Object& result);
    static SerializableLeaderboardsModels::LeaderboardEntry ToLeaderboardEntry(const Object& entry);
    static LeaderboardEntryResult ToLeaderboardEntryResult(const Object& result);
    static LeaderboardInfoResult ToLeaderboardInfoResult(const Object& result);
    static GetPlayerIdentitiesResult ToGetPlayerIdentitiesResult(const Object& result);
    static Stats::SubmitStatResult ToSubmitStatResult(const Object& result);
    static Stats::AggregatedStatResult ToAggregatedStatResult(const Object& result);

    /// The elements of a Java list.
    static std::vector<Object> ToVector(const Object& list);
};

}  // namespace Halvane
