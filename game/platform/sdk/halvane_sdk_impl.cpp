/*
 * Creates the leaderboards and stats objects through the subclass when first asked, and then hands
 * out the same ones.
 */
#include "game/platform/sdk/halvane_sdk_impl.h"

#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {

void HalvaneSdkImpl::UpdateCrashReporterConfig() {
    crashReporterConfig = GetCrashReporterConfig();
    HvLog::Log("HalvaneSdkImpl UpdateCrashReporterConfig guid=", crashReporterConfig.guid);
}

std::shared_ptr<SdkApi::Leaderboards> HalvaneSdkImpl::GetLeaderboards() {
    // Held over both check and creation, so two threads can't each make an object.
    const std::lock_guard lock(leaderboardsInitializationLock);
    if (!leaderboardsApi) leaderboardsApi = makeLeaderboards();
    return leaderboardsApi;
}

std::shared_ptr<SdkApi::Stats> HalvaneSdkImpl::GetStats() {
    const std::lock_guard lock(statInitializationLock);
    if (!statsApi) statsApi = makeStats();
    return statsApi;
}

}  // namespace Halvane
