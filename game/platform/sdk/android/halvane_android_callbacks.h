#pragma once
#include "game/platform/sdk/android/halvane_java_converter.h"

// What the service's Java library calls back, on threads of its own. Each kind names the Java
// interface that it stands for and turns the arguments of a call into the result of a task.

namespace Halvane {

using JavaArguments = std::vector<java::Object>;

/// Hears the service's events for as long as the game runs.
class HalvaneAndroidCallback {
public:
    static java::Object Create();
};

// --- Leaderboards, players and stats

struct HalvaneAndroidLeaderboardEntriesCallback {
    static constexpr const char* javaInterface =
        "halvane.api.leaderboards.LeaderboardEntriesCallback";
    static LeaderboardEntriesResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToLeaderboardEntriesResult(answer.at(0));
    }
};
struct HalvaneAndroidLeaderboardEntryCallback {
    static constexpr const char* javaInterface =
        "halvane.api.leaderboards.LeaderboardEntryCallback";
    static LeaderboardEntryResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToLeaderboardEntryResult(answer.at(0));
    }
};
struct HalvaneAndroidLeaderboardInfoCallback {
    static constexpr const char* javaInterface = "halvane.api.leaderboards.LeaderboardInfoCallback";
    static LeaderboardInfoResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToLeaderboardInfoResult(answer.at(0));
    }
};
struct HalvaneAndroidGetPlayerIdentitiesCallback {
    static constexpr const char* javaInterface = "halvane.api.player.GetPlayerIdentitiesCallback";
    static GetPlayerIdentitiesResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToGetPlayerIdentitiesResult(answer.at(0));
    }
};
struct HalvaneAndroidSubmitStatCallback {
    static constexpr const char* javaInterface = "halvane.api.stats.StatsCallback";
    static Stats::SubmitStatResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToSubmitStatResult(answer.at(0));
    }
};
struct HalvaneAndroidGetAggregatedStatCallback {
    static constexpr const char* javaInterface = "halvane.api.stats.StatsCallback";
    static Stats::AggregatedStatResult onResult(const JavaArguments& answer) {
        return HalvaneJavaConverter::ToAggregatedStatResult(answer.at(0));
    }
};

// --- Slots

/// What all answers about a slot have in common: two copies, whose bytes arrive as Base64.
class HalvaneAndroidCloudSaveCallback {
public:
    static constexpr const char* javaInterface = "halvane.api.cloudsave.CloudSaveCallback";
    static constexpr std::size_t TEST_LOG_PAYLOAD_LEN = 100;

    /// None for none; throws when the text is no Base64.
    static std::optional<HalvaneCloudSave::Bytes> Base64DecodeToBytes(
        const std::optional<std::string>& text);
    /// None for none.
    static std::optional<std::string> Base64Encode(
        const std::optional<HalvaneCloudSave::Bytes>& bytes);

protected:
    struct Decoded {
        HalvaneCloudSave::CloudSaveStatus status;
        std::string errorDescription;
        HalvaneCloudSave::SlotInfo local, remote;

        std::optional<HalvaneCloudSave::ConflictResolution> conflict() const;
    };
    static Decoded decode(const JavaArguments& answer);
};
struct HalvaneAndroidReadSlotCallback : HalvaneAndroidCloudSaveCallback {
    static HalvaneCloudSave::ReadSlotResult onResult(const JavaArguments& answer);
};
struct HalvaneAndroidSaveSlotCallback : HalvaneAndroidCloudSaveCallback {
    static HalvaneCloudSave::SaveSlotResult onResult(const JavaArguments& answer);
};
struct HalvaneAndroidDeleteSlotCallback : HalvaneAndroidSaveSlotCallback {};
struct HalvaneAndroidResolveConflictCallback : HalvaneAndroidCloudSaveCallback {
    static HalvaneCloudSave::ResolveConflictResult onResult(const JavaArguments& answer);
};
struct HalvaneAndroidGetSlotIdsCallback {
    static constexpr const char* javaInterface = "halvane.api.cloudsave.GetSlotIdsCallback";
    static HalvaneCloudSave::GetSlotIdsResult onResult(const JavaArguments& answer);
};

// --- One call

/// Asks the service's library for something that it answers later. The task is completed in any
/// case: what goes wrong on the way is an unknown error and one line in the log.
template <class Callback, class... Arguments>
auto callWithAnswer(const java::Object& hvgSdk, const char* method, const Arguments&... arguments) {
    using Result = decltype(Callback::onResult({}));
    const SdkTask<Result> task;
    const auto fail = [task, method](const std::exception& failure) {
        logError("The service's ", method, " failed: ", failure.what());
        Result result;
        result.status = decltype(result.status)(StatusCode::ErrorUnknown);
        task.Complete(std::move(result));
    };
    try {
        const auto listener =
            java::Object::implement(Callback::javaInterface, java::Object::Calls::one,
                                    [task, fail](const std::string&, const JavaArguments& answer) {
                                        try {
                                            task.Complete(Callback::onResult(answer));
                                        } catch (const std::exception& failure) {
                                            fail(failure);
                                        }
                                    });
        hvgSdk.call(method, arguments..., listener);
    } catch (const java::Exception& failure) {
        fail(failure);
    }
    return task;
}

}  // namespace Halvane
