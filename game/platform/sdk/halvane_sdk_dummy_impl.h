/*
 * Declares the implementation that SdkProvider falls back to when the service is absent or
 * unusable. Its only state is the flag that keeps the local player from being reported twice; the
 * slots live on disk and are looked up afresh by each call. Results of slot calls arrive through
 * SdkTask, and the tasks hold copies of what they need, so they don't depend on this object.
 */
#pragma once
#include <filesystem>

#include "game/platform/sdk/sdk_api.h"

namespace Halvane {

/// The service on a machine that doesn't have it: one local player, whose slots are files of the
/// data folder. The player's overlay, leaderboards, stats and messages don't exist here.
class HalvaneSdkDummyImpl : public SdkApi {
public:
    void ShowHalvaneMenu(int location) override;
    void HideHalvaneMenu() override;
    void ShowHalvaneAccessButton() override;
    void HideHalvaneAccessButton() override;
    void SetLocale(const HalvaneSdk::Locale& locale) override;
    void SetupCrashReporter() override;
    CrashReporterConfig GetCrashReporterConfig() override;
    void LogHandledException(const std::exception& exception) override;
    void LeaveBreadcrumb(const std::string& message) override;
    void UpdateCrashReporterConfig() override;
    void OnPushToken(const std::string& pushDeviceToken) override;
    void OnMessagingEvent(HalvaneMessaging::MessagingEventType eventType,
                          const std::string& jsonString) override;
    void OnDeeplinkReceived(const std::string& deepLinkURL, bool processedByGame) override;
    void SendCLEvent(const std::string& clTypeName, const std::string& eventDataJson) override;
    void LogInGameEvent(const InGameEvent& inGameEvent) override;
    // A fixed text, as there is no native library to ask.
    std::string GetNativeSdkVersion() override { return "unversioned"; }
    std::shared_ptr<Leaderboards> GetLeaderboards() override;
    std::shared_ptr<Stats> GetStats() override;
    std::unique_ptr<SecondScreenInputController> GetSecondScreenInputController() override;
    SdkTask<HalvaneCloudSave::GetSlotIdsResult> GetSlotIds() override;
    SdkTask<HalvaneCloudSave::SaveSlotResult> SaveSlot(
        const std::string& slotId, HalvaneCloudSave::SlotInfo slotInfo) override;
    SdkTask<HalvaneCloudSave::ReadSlotResult> ReadSlot(const std::string& slotId) override;
    SdkTask<HalvaneCloudSave::DeleteSlotResult> DeleteSlot(const std::string& slotId) override;
    SdkTask<HalvaneCloudSave::ResolveConflictResult> ResolveConflict(
        const std::string& slotId, HalvaneCloudSave::CloudSaveResolution resolution) override;
    std::optional<PlayerIdentity> GetCurrentPlayer() override;
    SdkTask<GetPlayerIdentitiesResult> GetPlayerIdentities(
        const std::vector<std::string>& playerIds) override;
    // Drops the event without even a log line, unlike SendCLEvent and LogInGameEvent.
    void PublishToEventSink(const std::string&, const std::string&) override {}

    // This and the next two methods override nothing in SdkApi, so they can't be reached through
    // an SdkApi reference. Code that goes through GetStats() gets an object whose methods throw,
    // whereas these log and return default results.
    void SubmitStat(const Halvane::Stats::StatItem& statItem);
    SdkTask<Halvane::Stats::SubmitStatResult> SubmitStatNow(
        const Halvane::Stats::StatItem& statItem);
    SdkTask<Halvane::Stats::AggregatedStatResult> GetAggregatedStat(const std::string& statName);

    /// Reports the local player once, by the road that the service's own events take.
    void OnEventReceiverRegistered() override;

    // Static, so the path can be had without an instance. It only builds the path and doesn't
    // create the folder.
    static std::filesystem::path SlotFolder();

private:
    // Set by the first OnEventReceiverRegistered() and never reset, so it holds for the life of
    // the object.
    bool hasReported = false;
};

}  // namespace Halvane
