/*
 * Turns a status into the spelling of its enumerator by searching a small table kept for each
 * enum. A value without a row comes out as its number: LeaderboardStatus 1008 gives ErrorIO, while
 * 1002 gives 1002. The tables are written by hand, so an enumerator added in social.h without a
 * row here still compiles but shows up as a number.
 */
#include "game/platform/sdk/status_names.h"

#include <span>

namespace Halvane {

namespace {

// The enum is a template parameter, so a row of one enum can't get into another's table, though
// their numbers overlap.
template <class Status>
struct Named {
    Status status;
    const char* name;
};

// The span lets tables of different lengths share one search without a copy. The order of the rows
// doesn't matter, as no value stands in a table twice.
template <class Status>
std::string nameIn(std::span<const Named<Status>> names, Status status) {
    for (const auto& one : names)
        if (one.status == status) return one.name;
    // An enum class doesn't become a number by itself, hence the cast.
    return std::to_string(int(status));
}

}  // namespace

// Takes value and text from the same word, so the two can't drift apart: STATUS(S, Ok) becomes {
// S::Ok, "Ok" }.
#define STATUS(Kind, name) \
    { Kind::name, #name }

std::string statusName(RequestStatus status) {
    using S = RequestStatus;
    static constexpr Named<S> names[] = {STATUS(S, Ok), STATUS(S, ErrorUnknown),
                                         STATUS(S, ErrorLimitExceeded), STATUS(S, ErrorNetwork),
                                         STATUS(S, ErrorPlatformNotInitialized)};
    // The type is spelled out because it can't be deduced from an array that has yet to become a
    // span.
    return nameIn<S>(names, status);
}

std::string statusName(PlayerIdentityStatus status) {
    using S = PlayerIdentityStatus;
    static constexpr Named<S> names[] = {STATUS(S, Ok), STATUS(S, NotFound),
                                         STATUS(S, Unavailable)};
    return nameIn<S>(names, status);
}

std::string statusName(LeaderboardStatus status) {
    using S = LeaderboardStatus;
    static constexpr Named<S> names[] = {STATUS(S, Ok),
                                         STATUS(S, ErrorUnknown),
                                         STATUS(S, ErrorUnknownLeaderboard),
                                         STATUS(S, ErrorNetwork),
                                         STATUS(S, ErrorPlatformNotInitialized),
                                         STATUS(S, ErrorUserProfileNotSelected),
                                         STATUS(S, ErrorInterruptedByProfileSwitch),
                                         STATUS(S, ErrorIO),
                                         STATUS(S, ErrorInternal),
                                         STATUS(S, ErrorValidation),
                                         STATUS(S, ErrorTimedOut),
                                         STATUS(S, ErrorEntryNotFound)};
    return nameIn<S>(names, status);
}

std::string statusName(Stats::StatsStatus status) {
    using S = Stats::StatsStatus;
    // Here 2000 reads ErrorUnknownStat, in the table above ErrorEntryNotFound; the argument's type
    // picks the overload and so the table.
    static constexpr Named<S> names[] = {STATUS(S, Ok),
                                         STATUS(S, ErrorUnknown),
                                         STATUS(S, ErrorStatValueNotFound),
                                         STATUS(S, ErrorNetwork),
                                         STATUS(S, ErrorPlatformNotInitialized),
                                         STATUS(S, ErrorUserProfileNotSelected),
                                         STATUS(S, ErrorInterruptedByProfileSwitch),
                                         STATUS(S, ErrorInternal),
                                         STATUS(S, ErrorTimedOut),
                                         STATUS(S, ErrorUnavailable),
                                         STATUS(S, ErrorUnknownStat),
                                         STATUS(S, ErrorArchivedStat)};
    return nameIn<S>(names, status);
}

}  // namespace Halvane
