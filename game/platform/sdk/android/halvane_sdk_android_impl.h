#pragma once
#include "engine/java/java.h"
#include "game/platform/sdk/crash_client.h"
#include "game/platform/sdk/halvane_sdk_impl.h"

namespace Halvane {

/// The service by way of its Java library. What its Java code throws reaches the caller, and ends
/// the task of an asynchronous operation with an unknown error.
class HalvaneSdkAndroidImpl : public HalvaneSdkImpl {
public:
    /// Begins with the library when that hasn't happened. False when it fails, with a line in the log.
    bool IsUsable() { return bool(hvgSdkOrNone()); }

    void ShowHalvaneMenu(int location) override;
    void HideHalvaneMenu() override;
    void ShowHalvaneAccessButton() override;
    void HideHalvaneAccessButton() override;
    void SetLocale(const HalvaneSdk::Locale& locale) override;
    void SetupCrashReporter() override;
    CrashReporterConfig GetCrashReporterConfig() override;
    void LogHandledException(const std::exception& exception) override;
    void LeaveBreadcrumb(const std::string& message) override;
    void OnPushToken(const std::string& pushDeviceToken) override;
    void OnMessagingEvent(HalvaneMessaging::MessagingEventType eventType,
                          const std::string& jsonString) override;
    void OnDeeplinkReceived(const std::string& deepLinkURL, bool processedByGame) override;
    void SendCLEvent(const std::string& clTypeName, const std::string& eventDataJson) override;
    void LogInGameEvent(const InGameEvent& inGameEvent) override;
    std::string GetNativeSdkVersion() override;
    std::string GetEngineSdkVersion() override;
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
    void PublishToEventSink(const std::string& name, const std::string& data) override;

protected:
    std::shared_ptr<Leaderboards> makeLeaderboards() override;
    std::shared_ptr<Stats> makeStats() override;

private:
    /// The library's entry object, made and set up on first use. After a failure the next use
    /// begins anew.
    java::Object hvgSdk();
    /// For operations that answer later: they fail by their answer.
    java::Object hvgSdkOrNone();

    std::mutex initializationLock;
    java::Object hvgSdkImpl;
    java::Object gHalvaneCallback;
    std::unique_ptr<CrashClient> crashClient;
};

}  // namespace Halvane
