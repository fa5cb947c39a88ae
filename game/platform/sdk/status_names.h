#pragma once
#include <string>

#include "game/platform/sdk/social.h"

// The names of the service's statuses, or the number of one that is new.

namespace Halvane {
std::string statusName(RequestStatus status);
std::string statusName(PlayerIdentityStatus status);
std::string statusName(LeaderboardStatus status);
std::string statusName(Stats::StatsStatus status);
}  // namespace Halvane
