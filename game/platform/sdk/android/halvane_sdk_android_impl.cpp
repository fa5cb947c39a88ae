/*
 * Carries the game's calls over to the service's Java library and starts that library on first
 * use. Calls that finish at once go through hvgSdk, so a Java exception reaches the caller.
 * Operations that answer later go through hvgSdkOrNone and callWithAnswer, with a callback class
 * for each kind of answer, and report a library that can't start by way of their task. Both ways
 * share one entry object, guarded by a lock while it is made. Crash reports are written by a
 * CrashClient, which exists once SetupCrashReporter has run.
 */
#include "game/platform/sdk/android/halvane_sdk_android_impl.h"

#include "game/platform/sdk/android/halvane_android_boards.h"
#include "game/platform/sdk/android/halvane_android_callbacks.h"
#include "game/platform/sdk/sdk_provider.h"

namespace Halvane {
namespace {

constexpr const char* entryClass = "halvane.api.HvgSdk";

// Reads the Java field at each call and keeps nothing, so a call made after the activity has been
// replaced gets the new one.
java::Object GetAndroidActivity() {
    return java::Object::staticField("veilgate.GameActivity", "currentActivity");
}

std::string textOf(const java::Object& object) { return object.text().value_or(""); }

}  // namespace

java::Object HalvaneSdkAndroidImpl::hvgSdk() {
    // Held during the whole start, so a second thread waits and then gets the finished object
    // instead of running init again. The mutex isn't recursive: nothing that runs on this thread
    // before the return may call hvgSdk.
    const std::lock_guard lock(initializationLock);
    if (hvgSdkImpl) return hvgSdkImpl;
    const java::Object entry = java::Object::make(entryClass);
    // The library is set up with the application's context, not the activity. The calls that show
    // or hide something pass the current activity themselves.
    const java::Object application = GetAndroidActivity().call("getApplicationContext");
    HvLog::Log("SdkBridge calling init");
    entry.call("init", application);
    // Kept in a member so that this side holds the callback for as long as it holds the library. A
    // new attempt after a failure replaces it.
    gHalvaneCallback = HalvaneAndroidCallback::Create();
    entry.call("registerHalvaneCallback", gHalvaneCallback);
    HvLog::Log("SdkBridge init called");
    // Assigned last on purpose: when a step above throws, hvgSdkImpl stays empty and the next call
    // starts over with a new entry object. Set any earlier, it would hand out a library that is
    // only half set up.
    return hvgSdkImpl = entry;
}

java::Object HalvaneSdkAndroidImpl::hvgSdkOrNone() {
    try {
        return hvgSdk();
    } catch (const java::Exception& failure) {
        // Only Java exceptions are turned into an empty object; others pass through. The empty
        // object tests as false, which is what IsUsable looks at.
        logError("The service's Java library can't be used: ", failure.what());
        return {};
    }
}

// --- Crash reports

void HalvaneSdkAndroidImpl::SetupCrashReporter() {
    HvLog::Log("HalvaneSdkAndroidImpl SetupCrashReporter");
    UpdateCrashReporterConfig();
    // Both versions are fetched once, here, and copied into the handler below, so that writing a
    // report needs no call into Java for them.
    const std::string nativeSdkVersion = GetNativeSdkVersion();
    const std::string engineSdkVersion = GetEngineSdkVersion();
    logInfo("nativeSdkVersion ", nativeSdkVersion);
    logInfo("engineSdkVersion ", engineSdkVersion);

    CrashClient::Configuration configuration;
    // The client keeps its configuration constant, so a project ID that changes later doesn't
    // reach it. With an empty ID, Notify returns before it writes anything.
    configuration.apiKey = crashReporterConfig.projectId;
    configuration.maxBreadcrumbs = 100;
    // The guid is read through this at the time of each report, unlike the versions, which are
    // copies. The client belongs to this object, so the pointer stays valid as long as the client
    // is used from here.
    configuration.onSend = [this, nativeSdkVersion, engineSdkVersion](Json& metadata) {
        logInfo("A crash report is stored");
        // Another player may have signed in since the start.
        metadata.set("User", Json::Table{{"guid", crashReporterConfig.guid}});
        metadata.set("Halvane", Json::Table{{"engineSdkVersion", engineSdkVersion},
                                            {"nativeSdkVersion", nativeSdkVersion}});
    };
    // A second setup replaces the client, and the breadcrumbs gathered so far go with the old one.
    crashClient = std::make_unique<CrashClient>(std::move(configuration));
    HvLog::Log("HalvaneSdkAndroidImpl crash client started");
}

SdkApi::CrashReporterConfig HalvaneSdkAndroidImpl::GetCrashReporterConfig() {
    HvLog::Log("HalvaneSdkAndroidImpl GetCrashReporterConfig");
    auto config =
        HalvaneJavaConverter::ToCrashReporterConfig(hvgSdk().call("getCrashReporterConfig"));
    HvLog::Log("HalvaneSdkAndroidImpl GetCrashReporterConfig guid=", config.guid);
    return config;
}

void HalvaneSdkAndroidImpl::LogHandledException(const std::exception& exception) {
    // Before SetupCrashReporter there is no client, and the exception goes to the log alone. The
    // same holds for breadcrumbs.
    if (crashClient) crashClient->Notify(exception);
    HvLog::Log("HalvaneSdkAndroidImpl LogHandledException ", exception.what());
}

void HalvaneSdkAndroidImpl::LeaveBreadcrumb(const std::string& message) {
    if (crashClient) crashClient->LeaveBreadcrumb(message);
    HvLog::Log("HalvaneSdkAndroidImpl LeaveBreadcrumb ", message);
}

std::string HalvaneSdkAndroidImpl::GetNativeSdkVersion() {
    return textOf(hvgSdk().call("getHvgSdkVersion"));
}
std::string HalvaneSdkAndroidImpl::GetEngineSdkVersion() {
    return textOf(hvgSdk().call("getEngineBindingVersion"));
}

// --- What the service shows

void HalvaneSdkAndroidImpl::ShowHalvaneMenu(int location) {
    HvLog::Log("HalvaneSdkAndroidImpl ShowHalvaneMenu");
    hvgSdk().call("showHalvaneMenu", GetAndroidActivity(), location);
}
void HalvaneSdkAndroidImpl::HideHalvaneMenu() {
    HvLog::Log("HalvaneSdkAndroidImpl HideHalvaneMenu");
    hvgSdk().call("hideHalvaneMenu", GetAndroidActivity());
}
void HalvaneSdkAndroidImpl::ShowHalvaneAccessButton() {
    HvLog::Log("HalvaneSdkAndroidImpl ShowHalvaneAccessButton");
    hvgSdk().call("showHalvaneAccessButton", GetAndroidActivity());
}
void HalvaneSdkAndroidImpl::HideHalvaneAccessButton() {
    HvLog::Log("HalvaneSdkAndroidImpl HideHalvaneAccessButton");
    hvgSdk().call("hideHalvaneAccessButton", GetAndroidActivity());
}
void HalvaneSdkAndroidImpl::SetLocale(const HalvaneSdk::Locale& locale) {
    HvLog::Log("HalvaneSdkAndroidImpl SetLocale");
    hvgSdk().call("setLocale", locale.language, locale.country, locale.variant);
}

// --- What the service is told

void HalvaneSdkAndroidImpl::OnPushToken(const std::string& pushDeviceToken) {
    HvLog::Log("Android OnPushToken: arrived");  // itself it stays out of the log
    hvgSdk().call("onPushToken", pushDeviceToken);
}
void HalvaneSdkAndroidImpl::OnMessagingEvent(HalvaneMessaging::MessagingEventType eventType,
                                             const std::string& jsonString) {
    HvLog::Log("Android OnMessagingEvent: ", HalvaneMessaging::NameOf(eventType),
               " intVal=", int(eventType));
    // The event type crosses to Java as its number, so renumbering the enum changes what the
    // library receives.
    hvgSdk().call("onMessagingEvent", int(eventType), jsonString);
}
void HalvaneSdkAndroidImpl::OnDeeplinkReceived(const std::string& deepLinkURL,
                                               bool processedByGame) {
    HvLog::Log("Android OnDeeplinkReceived:", deepLinkURL, " processedByGame:", processedByGame);
    hvgSdk().call("onDeeplinkReceived", deepLinkURL, processedByGame);
}
void HalvaneSdkAndroidImpl::SendCLEvent(const std::string& clTypeName,
                                        const std::string& eventDataJson) {
    HvLog::Log("HalvaneSdkAndroidImpl SendInGameEvent");
    hvgSdk().call("sendCLEvent", clTypeName, eventDataJson);
}
void HalvaneSdkAndroidImpl::LogInGameEvent(const InGameEvent& inGameEvent) {
    HvLog::Log("HalvaneSdkAndroidImpl LogInGameEvent");
    // Uses the same Java method as SendCLEvent: the event's name takes the place of the type name,
    // and its JSON that of the data.
    hvgSdk().call("sendCLEvent", inGameEvent.name, inGameEvent.ToJson());
}
void HalvaneSdkAndroidImpl::PublishToEventSink(const std::string& name, const std::string& data) {
    HvLog::Log("LogToEventSink(", name, ", ", data, ")");
    hvgSdk().call("logToEventSink", name, data);
}

// --- Slots

SdkTask<HalvaneCloudSave::GetSlotIdsResult> HalvaneSdkAndroidImpl::GetSlotIds() {
    HvLog::Log("GetSlotIds:");
    // The template argument picks the callback class that fits the answer, the string names the
    // Java method, and further arguments are passed on to it. The other slot operations follow the
    // same pattern.
    return callWithAnswer<HalvaneAndroidGetSlotIdsCallback>(hvgSdkOrNone(), "getSlotIds");
}
SdkTask<HalvaneCloudSave::SaveSlotResult> HalvaneSdkAndroidImpl::SaveSlot(
    const std::string& slotId, HalvaneCloudSave::SlotInfo slotInfo) {
    HvLog::Log("SaveSlot id: ", slotId);
    // Only the bytes are sent; the slot's serverSyncTimestamp is not. The payload can be without a
    // value, hence the test before its size is read, and it is passed on in that case too. The log
    // gets the length, not the content.
    const auto payload = HalvaneAndroidCloudSaveCallback::Base64Encode(slotInfo.data);
    if (payload) HvLog::Log("  base64String :", payload->size(), " characters");
    return callWithAnswer<HalvaneAndroidSaveSlotCallback>(hvgSdkOrNone(), "saveSlot", slotId,
                                                          payload);
}
SdkTask<HalvaneCloudSave::ReadSlotResult> HalvaneSdkAndroidImpl::ReadSlot(
    const std::string& slotId) {
    HvLog::Log("ReadSlot id: ", slotId);
    return callWithAnswer<HalvaneAndroidReadSlotCallback>(hvgSdkOrNone(), "readSlot", slotId);
}
SdkTask<HalvaneCloudSave::DeleteSlotResult> HalvaneSdkAndroidImpl::DeleteSlot(
    const std::string& slotId) {
    HvLog::Log("DeleteSlot id: ", slotId);
    return callWithAnswer<HalvaneAndroidDeleteSlotCallback>(hvgSdkOrNone(), "deleteSlot", slotId);
}
SdkTask<HalvaneCloudSave::ResolveConflictResult> HalvaneSdkAndroidImpl::ResolveConflict(
    const std::string& slotId, HalvaneCloudSave::CloudSaveResolution resolution) {
    // Needed for the log only. Java receives the enum's number, 0 for KeepLocal and 1 for
    // KeepRemote, so the order of the enumerators matters.
    const bool isLocal = resolution == HalvaneCloudSave::CloudSaveResolution::KeepLocal;
    HvLog::Log("ResolveConflict id: ", slotId,
               ", resolution: ", isLocal ? "KeepLocal" : "KeepRemote");
    return callWithAnswer<HalvaneAndroidResolveConflictCallback>(hvgSdkOrNone(), "resolveConflict",
                                                                 slotId, int(resolution));
}

// --- Players, leaderboards and stats

std::optional<PlayerIdentity> HalvaneSdkAndroidImpl::GetCurrentPlayer() {
    HvLog::Log("GetCurrentPlayer");
    const java::Object player = hvgSdk().call("getCurrentPlayer");
    // No player is an ordinary answer here, not an error. For a player who is present, a missing
    // ID becomes an empty string while a missing handle stays without a value.
    if (!player) return std::nullopt;
    return PlayerIdentity{textOf(player.call("getPlayerId")), player.call("getHandle").text()};
}

SdkTask<GetPlayerIdentitiesResult> HalvaneSdkAndroidImpl::GetPlayerIdentities(
    const std::vector<std::string>& playerIds) {
    // The joined text, such as "a, b" for two IDs, serves the log; Java receives the vector
    // itself.
    std::string ids;
    for (const std::string& id : playerIds) ids += (ids.empty() ? "" : ", ") + id;
    HvLog::Log("calling GetPlayerIdentities ", ids);
    return callWithAnswer<HalvaneAndroidGetPlayerIdentitiesCallback>(
        hvgSdkOrNone(), "getPlayerIdentities", playerIds);
}

std::shared_ptr<SdkApi::Leaderboards> HalvaneSdkAndroidImpl::makeLeaderboards() {
    // Takes hvgSdk and not hvgSdkOrNone, so a library that can't start throws here, when the
    // object is made, and not at its first operation. makeStats does the same.
    return std::make_shared<HalvaneAndroidLeaderboard>(hvgSdk());
}
std::shared_ptr<SdkApi::Stats> HalvaneSdkAndroidImpl::makeStats() {
    return std::make_shared<HalvaneAndroidStats>(hvgSdk());
}

}  // namespace Halvane
