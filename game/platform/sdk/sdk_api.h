/*
 * Defines the interface between the game and the service, so that callers needn't know which
 * implementation runs. SdkProvider creates one implementation on first use, sets up its crash
 * reporter and hands out a reference. Operations that take time return an SdkTask; leaderboards,
 * stats and the second screen sit behind objects of their own. An implementation that lacks one of
 * these throws NotImplemented, either on request of the object or from its methods, so callers
 * should be ready for both.
 */
#pragma once
#include <exception>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "game/platform/sdk/halvane_cloud_save.h"
#include "game/platform/sdk/halvane_sdk.h"
#include "game/platform/sdk/messaging.h"
#include "game/platform/sdk/social.h"

namespace Halvane {

/// An operation that an implementation of the service doesn't have.
class NotImplemented : public std::logic_error {
public:
    // A logic_error, so a handler for std::exception catches it too; code that wants to treat a
    // lacking feature apart must catch this type first.
    NotImplemented() : std::logic_error("not implemented") {}
};

/// What every implementation of the service answers to. One is chosen for the whole run.
class SdkApi {
public:
    // Needed because SdkProvider owns the implementation through a pointer to this base.
    virtual ~SdkApi() = default;

    struct CrashReporterConfig {
        struct AbInfo {
            std::string testId, cellId;
        };
        // HalvaneSdkDummyImpl fills this struct by position, so keep the order of its three
        // fields.
        std::string projectId;
        std::string guid;  // names the player in every report
        std::vector<AbInfo> abList;
    };

    class Leaderboards {
    public:
        virtual ~Leaderboards() = default;
        virtual SdkTask<LeaderboardEntriesResult> GetTopEntries(const std::string& name,
                                                                int count) = 0;
        virtual SdkTask<LeaderboardEntriesResult> GetMoreEntries(const std::string& name,
                                                                 int maxEntries,
                                                                 const std::string& cursor,
                                                                 FetchDirection direction) = 0;
        virtual SdkTask<LeaderboardEntriesResult> GetEntriesAroundCurrentPlayer(
            const std::string& name, int maxEntries) = 0;
        virtual SdkTask<LeaderboardEntryResult> GetCurrentPlayerEntry(const std::string& name) = 0;
        virtual SdkTask<LeaderboardInfoResult> GetLeaderboardInfo(const std::string& name) = 0;
    };
    // Inside SdkApi this class hides Halvane::Stats, which is why the item and result types are
    // written with their full qualification.
    class Stats {
    public:
        virtual ~Stats() = default;
        virtual SdkTask<Halvane::Stats::SubmitStatResult> SubmitStatNow(
            const Halvane::Stats::StatItem& statItem) = 0;
        virtual void SubmitStat(const Halvane::Stats::StatItem& statItem) = 0;
        virtual SdkTask<Halvane::Stats::AggregatedStatResult> GetAggregatedStat(
            const std::string& statName) = 0;
    };
    // Not the class of the same name in messaging.h: that one is the static entry point for the
    // game and calls this one.
    class SecondScreenInputController {
    public:
        virtual ~SecondScreenInputController() = default;
        virtual void SetActiveLayout(const std::string& layoutName) = 0;
    };

    virtual void ShowHalvaneMenu(int location) = 0;
    virtual void HideHalvaneMenu() = 0;
    virtual void ShowHalvaneAccessButton() = 0;
    virtual void HideHalvaneAccessButton() = 0;
    virtual void SetLocale(const HalvaneSdk::Locale& locale) = 0;
    // SdkProvider calls this right after creating the implementation, while it holds its
    // initialization lock. Don't call SdkProvider::GetSdk() from here, since that takes the same
    // lock.
    virtual void SetupCrashReporter() = 0;
    virtual CrashReporterConfig GetCrashReporterConfig() = 0;
    virtual void LogHandledException(const std::exception& exception) = 0;
    virtual void LeaveBreadcrumb(const std::string& message) = 0;
    virtual void UpdateCrashReporterConfig() = 0;
    virtual void OnPushToken(const std::string& pushDeviceToken) = 0;
    virtual void OnMessagingEvent(HalvaneMessaging::MessagingEventType eventType,
                                  const std::string& jsonString) = 0;
    virtual void OnDeeplinkReceived(const std::string& deepLinkURL, bool processedByGame) = 0;
    virtual void SendCLEvent(const std::string& clTypeName, const std::string& eventDataJson) = 0;
    virtual void LogInGameEvent(const InGameEvent& inGameEvent) = 0;
    virtual std::string GetNativeSdkVersion() = 0;
    // Shared, because an implementation may keep the object and give it to several callers, as
    // HalvaneSdkImpl does; the controller below belongs to its caller alone.
    virtual std::shared_ptr<Leaderboards> GetLeaderboards() = 0;
    virtual std::shared_ptr<Stats> GetStats() = 0;
    virtual std::unique_ptr<SecondScreenInputController> GetSecondScreenInputController() = 0;
    virtual SdkTask<HalvaneCloudSave::GetSlotIdsResult> GetSlotIds() = 0;
    // The slot info comes by value, so an implementation can move the data into its task instead
    // of copying it again.
    virtual SdkTask<HalvaneCloudSave::SaveSlotResult> SaveSlot(
        const std::string& slotId, HalvaneCloudSave::SlotInfo slotInfo) = 0;
    virtual SdkTask<HalvaneCloudSave::ReadSlotResult> ReadSlot(const std::string& slotId) = 0;
    virtual SdkTask<HalvaneCloudSave::DeleteSlotResult> DeleteSlot(const std::string& slotId) = 0;
    virtual SdkTask<HalvaneCloudSave::ResolveConflictResult> ResolveConflict(
        const std::string& slotId, HalvaneCloudSave::CloudSaveResolution resolution) = 0;
    virtual std::optional<PlayerIdentity> GetCurrentPlayer() = 0;
    virtual SdkTask<GetPlayerIdentitiesResult> GetPlayerIdentities(
        const std::vector<std::string>& playerIds) = 0;
    virtual void PublishToEventSink(const std::string& name, const std::string& data) = 0;

    /// The game listens to service events from now on.
    virtual void OnEventReceiverRegistered() {}
};

}  // namespace Halvane
