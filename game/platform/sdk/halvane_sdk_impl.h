#pragma once
#include <mutex>

#include "game/platform/sdk/sdk_api.h"

namespace Halvane {

/// What implementations with a real service behind them have in common.
class HalvaneSdkImpl : public SdkApi {
public:
    /// Of what binds the service's library to the engine.
    virtual std::string GetEngineSdkVersion() = 0;

    void UpdateCrashReporterConfig() override;
    /// One object for the whole run, like the stats.
    std::shared_ptr<Leaderboards> GetLeaderboards() override;
    std::shared_ptr<Stats> GetStats() override;
    std::unique_ptr<SecondScreenInputController> GetSecondScreenInputController() override {
        throw NotImplemented();
    }

protected:
    virtual std::shared_ptr<Leaderboards> makeLeaderboards() = 0;
    virtual std::shared_ptr<Stats> makeStats() = 0;

    CrashReporterConfig crashReporterConfig;

private:
    std::mutex leaderboardsInitializationLock, statInitializationLock;
    std::shared_ptr<Leaderboards> leaderboardsApi;
    std::shared_ptr<Stats> statsApi;
};

}  // namespace Halvane
