/*
 * Copies the answers of the service's Java library, field by field, into plain C++ records. Most
 * conversions follow one path: statusOf reads the status first, and the payload is filled in as
 * far as that status and a null check allow. Lists pass through ToVector and their elements are
 * then converted one at a time. Text that may be missing stays optional where the record allows it
 * and becomes an empty string elsewhere. The functions keep no state between calls, so they need
 * no order.
 */
#include "game/platform/sdk/android/halvane_java_converter.h"

#include "game/platform/sdk/sdk_provider.h"
#include "game/platform/sdk/status_names.h"

namespace Halvane {
namespace {

namespace Plain = SerializableLeaderboardsModels;
using java::Object;

// The number is cast without a check, so a status that the enum doesn't list is carried on as it
// is. Because a null answer becomes ErrorUnknown, a caller that has seen Ok knows that the answer
// isn't null and may read its other fields.
template <class Status>
Status statusOf(const Object& answer) {
    return answer ? Status(answer.field("status").number()) : Status(StatusCode::ErrorUnknown);
}

int intOf(const Object& answer, const char* field) { return int(answer.field(field).number()); }

// Missing text and empty text look the same after this. Fields where the difference counts, such
// as handle, are read with text() directly.
std::string textOf(const Object& answer, const char* field) {
    return answer.field(field).text().value_or("");
}

}  // namespace

// A null list gives an empty vector. Null elements are kept, so an index here equals the index in
// the Java list, and callers have to test each element before they read it.
std::vector<Object> HalvaneJavaConverter::ToVector(const Object& list) {
    std::vector<Object> elements;
    const int size = list ? int(list.call("size").number()) : 0;
    for (int i = 0; i < size; ++i) elements.push_back(list.call("get", i));
    return elements;
}

SdkApi::CrashReporterConfig HalvaneJavaConverter::ToCrashReporterConfig(const Object& config) {
    // Unlike the answers below, the configuration is read through getter methods, not fields. The
    // optional argument is the index of a test: with a count of 2, both getters in the loop are
    // called with 0 and then with 1.
    const auto textOf = [&](const char* method, const auto&... which) {
        return config.call(method, which...).text().value_or("");
    };
    SdkApi::CrashReporterConfig result{textOf("getProjectId"), textOf("getGuid"), {}};
    const int count = int(config.call("getAbTestCount").number());
    for (int i = 0; i < count; ++i)
        result.abList.push_back({textOf("getAbTestNumber", i), textOf("getAbCellNumber", i)});
    return result;
}

// --- Leaderboards

Plain::LeaderboardEntry HalvaneJavaConverter::ToLeaderboardEntry(const Object& entry) {
    if (!entry) return {};
    const Plain::LeaderboardPlayerIdentity identity{textOf(entry, "playerId"),
                                                    entry.field("handle").text()};
    const Plain::LeaderboardEntry result{intOf(entry, "position"), intOf(entry, "rank"),
                                         entry.field("score").number(), identity};
    HvLog::Log("rank= ", result.rank, ",(", result.position, "), score:", result.score,
               ", playerId=", identity.playerId, ", handle=", identity.handle.value_or(""));
    return result;
}

LeaderboardEntriesResult HalvaneJavaConverter::ToLeaderboardEntriesResult(const Object& result) {
    const auto status = statusOf<LeaderboardStatus>(result);
    HvLog::Log("ToLeaderboardEntriesResult status: ", statusName(status));
    // Past this line the result can't be null, since statusOf gives ErrorUnknown for that.
    if (status != LeaderboardStatus::Ok) return {status, std::nullopt};
    // The list starts out present but empty, so a page without entries differs from a failed
    // request, which has no page at all.
    Plain::LeaderboardEntryPage page{
        result.field("startCursor").text(), result.field("endCursor").text(),
        result.field("hasMoreBeforeStart").isTrue(), result.field("hasMoreAfterEnd").isTrue(),
        std::vector<Plain::LeaderboardEntry>()};
    int i = 0;
    for (const Object& entry : ToVector(result.field("entries"))) {
        // The index is logged and advanced before the null test, so it counts the places in the
        // Java list, skipped ones included.
        HvLog::Log("[", i++, "]");
        if (entry) page.leaderboardEntries->push_back(ToLeaderboardEntry(entry));
    }
    return {status, page};
}

LeaderboardEntryResult HalvaneJavaConverter::ToLeaderboardEntryResult(const Object& result) {
    Plain::LeaderboardEntryResult plain{statusOf<LeaderboardStatus>(result), {}};
    // The answer is itself the entry: position, rank, score and player are read from the same
    // object as the status.
    if (plain.status == LeaderboardStatus::Ok) plain.entry = ToLeaderboardEntry(result);
    return LeaderboardEntryResult(plain);
}

LeaderboardInfoResult HalvaneJavaConverter::ToLeaderboardInfoResult(const Object& result) {
    Plain::LeaderboardInfoResult plain{statusOf<LeaderboardStatus>(result), {}};
    if (plain.status == LeaderboardStatus::Ok) {
        plain.leaderboardInfo = {intOf(result, "count"), result.field("name").text()};
        HvLog::Log("count= ", plain.leaderboardInfo->count,
                   ", name:", plain.leaderboardInfo->name.value_or(""));
    }
    return LeaderboardInfoResult(plain);
}

// --- Players

GetPlayerIdentitiesResult HalvaneJavaConverter::ToGetPlayerIdentitiesResult(const Object& result) {
    GetPlayerIdentitiesResult identities{statusOf<RequestStatus>(result), {}, {}};
    // From here on the answer is read whatever its status, so a failed request can still deliver
    // its description and the identities that came with it.
    if (!result) return identities;
    identities.description = result.field("description").text();
    HvLog::Log("status=", statusName(identities.status),
               ", description=", identities.description.value_or(""));
    const Object list = result.field("playerIdentities");
    if (!list) return identities;
    // Makes the container present even when the list has no elements. A caller can so tell an
    // empty list from a missing one, which returned above.
    identities.identities.emplace();
    int i = 0;
    for (const Object& element : ToVector(list)) {
        if (!element) continue;
        const auto status = statusOf<PlayerIdentityStatus>(element);
        const PlayerIdentity player{textOf(element, "playerId"), element.field("handle").text()};
        HvLog::Log("[", i++, "] status=", statusName(status), " ,playerId=", player.playerId,
                   ", handle=", player.handle.value_or(""));
        // Results are keyed by player ID, so a second element with the same ID replaces the first.
        // The identity stays empty unless this element's own status is Ok, which is separate from
        // the status of the whole request.
        PlayerIdentityResult& one = (*identities.identities)[player.playerId] = {status, {}};
        if (status == PlayerIdentityStatus::Ok) one.playerIdentity = player;
    }
    return identities;
}

// --- Stats

Stats::SubmitStatResult HalvaneJavaConverter::ToSubmitStatResult(const Object& result) {
    Stats::SubmitStatResult submission;
    submission.status = statusOf<Stats::StatsStatus>(result);
    if (!result) return submission;
    const std::string name = textOf(result, "statName");
    const auto submitted = result.field("submittedStatValue").number();
    const auto aggregated = result.field("aggregatedStatValue").number();
    HvLog::Log(" ToSubmitStatResult:  name:", name, ", submittedValue:", submitted,
               ", aggregatedValue:", aggregated);
    // The submitted value is reported back for a failed submission too; the aggregated one below
    // is set for Ok alone.
    submission.submittedStat = {name, submitted};
    if (submission.status == Stats::StatsStatus::Ok) submission.aggregatedStat = {name, aggregated};
    return submission;
}

Stats::AggregatedStatResult HalvaneJavaConverter::ToAggregatedStatResult(const Object& result) {
    Stats::AggregatedStatResult stat;
    stat.status = statusOf<Stats::StatsStatus>(result);
    if (!result) return stat;
    const std::string name = textOf(result, "statName");
    const auto value = result.field("aggregatedStatValue").number();
    HvLog::Log(" ToAggregatedStatResult: status:", statusName(stat.status), "name:", name,
               ", aggregatedValue:", value);
    if (stat.status == Stats::StatsStatus::Ok) stat.aggregatedStat = {name, value};
    return stat;
}

}  // namespace Halvane
