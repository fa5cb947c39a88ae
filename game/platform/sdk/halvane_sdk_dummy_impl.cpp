/*
 * Stands in for the service on a machine without it. Saving, reading and deleting a slot copy the
 * name and the folder path into a task, which checks the name, works on one plain file per slot
 * and reports failure through a status. The sign-in is played by one event, queued when the game
 * first registers as a listener. Menu, messaging and in-game event calls end in the log, while the
 * leaderboards, stats and second-screen objects throw NotImplemented from their methods.
 */
#include "game/platform/sdk/halvane_sdk_dummy_impl.h"

#include <cstdlib>

#include "engine/core/assets.h"
#include "engine/core/json.h"
#include "engine/data/data_folder.h"
#include "game/platform/sdk/sdk_provider.h"
#include "game/platform/sdk/service_events.h"

namespace Halvane {
namespace {

using CloudStatus = HalvaneCloudSave::CloudSaveStatus;

// The throw leaves the call itself, before any SdkTask exists. A caller has to catch
// NotImplemented around the call and won't find it in a task's result.
class DummyLeaderboards : public SdkApi::Leaderboards {
public:
    SdkTask<LeaderboardEntriesResult> GetTopEntries(const std::string&, int) override {
        throw NotImplemented();
    }
    SdkTask<LeaderboardEntriesResult> GetMoreEntries(const std::string&, int, const std::string&,
                                                     FetchDirection) override {
        throw NotImplemented();
    }
    SdkTask<LeaderboardEntriesResult> GetEntriesAroundCurrentPlayer(const std::string&,
                                                                    int) override {
        throw NotImplemented();
    }
    SdkTask<LeaderboardEntryResult> GetCurrentPlayerEntry(const std::string&) override {
        throw NotImplemented();
    }
    SdkTask<LeaderboardInfoResult> GetLeaderboardInfo(const std::string&) override {
        throw NotImplemented();
    }
};

// Here even SubmitStat throws, which has no result to report through. The method of the same name
// in HalvaneSdkDummyImpl only logs.
class DummyHalvaneStats : public SdkApi::Stats {
public:
    SdkTask<Halvane::Stats::SubmitStatResult> SubmitStatNow(
        const Halvane::Stats::StatItem&) override {
        throw NotImplemented();
    }
    void SubmitStat(const Halvane::Stats::StatItem&) override { throw NotImplemented(); }
    SdkTask<Halvane::Stats::AggregatedStatResult> GetAggregatedStat(const std::string&) override {
        throw NotImplemented();
    }
};

// Getting this controller succeeds and using it throws. The static SetActiveLayout in
// messaging.cpp has both steps inside one try block, so it catches either.
class DummyHalvaneSecondScreenInputController : public SdkApi::SecondScreenInputController {
public:
    void SetActiveLayout(const std::string&) override { throw NotImplemented(); }
};

/// The desktop's language in the service's form: "de" for "de_AT.UTF-8", "zh-hant" for "zh_TW",
/// "es-419" for the Spanish of America.
std::string desktopLanguage() {
    std::string locale;
    // The first one lists the languages that the player reads; the others may follow his country.
    for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        // A variable that is set but empty counts as unset, and the next one is tried.
        if (!value || !*value) continue;
        locale = value;
        break;
    }
    // Cuts at the first separator of country, encoding, variant or list: "de_AT.UTF-8" and "de:en"
    // both give "de". Without a separator find_first_of returns npos and the whole text stays.
    const std::string language = locale.substr(0, locale.find_first_of("_.@:"));
    if (language == "zh") {
        // The first five characters hold language and country, so "zh_TW.UTF-8" compares as
        // "zh_TW". A bare "zh" or any other country, such as "zh_CN", gets the simplified script.
        const std::string country = locale.substr(0, 5);
        const bool traditional = country == "zh_TW" || country == "zh_HK" || country == "zh_MO";
        return traditional ? "zh-hant" : "zh-hans";
    }
    // Needs the country, so it looks at the whole locale: "es_MX.UTF-8" becomes "es-419", while
    // "es_ES" and a bare "es" go on to the next line and stay "es".
    if (locale.starts_with("es_") && !locale.starts_with("es_ES")) return "es-419";
    // Three-letter languages such as "ast" also fall back to "en", as does the empty text left
    // when no variable is set.
    return language.size() == 2 ? language : "en";  // "C" and "POSIX" are none
}

/// Takes its time: the game asks again as soon as it hears of it.
CloudStatus failedDisk() {
    // Blocks whoever runs it for a second, so call it only from inside a task, as SaveSlot and
    // ReadSlot do.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    return CloudStatus::ErrorIO;
}

}  // namespace

std::filesystem::path HalvaneSdkDummyImpl::SlotFolder() { return data::folder() / "slots"; }

// --- The local player

void HalvaneSdkDummyImpl::OnEventReceiverRegistered() {
    if (std::exchange(hasReported, true)) return;  // after a logout somebody else signs in
    Json locale, profile, state, event;
    locale.set("language", desktopLanguage());
    profile.set("playerId", "local");
    profile.set("locale", locale);
    state.set("currentProfile", profile);
    // The event has two layers: eventMsg is not an object but the dumped text of state, so a
    // reader parses the event first and then the message inside it.
    event.set("eventId", Event::ON_USER_STATE_CHANGE);
    event.set("eventMsg", state.dump());
    // SdkProvider::OnHvEvent feeds its messages into this same call, and SdkProvider::onFrame
    // dispatches them. The game therefore hears of the player in a later dispatch, not from within
    // this method.
    HalvaneEventSenderImpl::AddHalvaneEvent(event.dump());
}

// Gives no identity even after the local player has been reported; that player is known only
// through the event.
std::optional<PlayerIdentity> HalvaneSdkDummyImpl::GetCurrentPlayer() {
    HvLog::Log("GetCurrentPlayer");
    return std::nullopt;
}

SdkTask<GetPlayerIdentitiesResult> HalvaneSdkDummyImpl::GetPlayerIdentities(
    const std::vector<std::string>&) {
    HvLog::Log("GetPlayerIdentities");
    return SdkTask<GetPlayerIdentitiesResult>::Run([] {
        return GetPlayerIdentitiesResult{RequestStatus::ErrorUnknown, {}, {}};
    });
}

// --- The slots

SdkTask<HalvaneCloudSave::GetSlotIdsResult> HalvaneSdkDummyImpl::GetSlotIds() {
    HvLog::Log("GetSlotIds: ");
    // The folder is worked out by the caller and stored in the lambda, so the task needs nothing
    // from this object when it runs.
    return SdkTask<HalvaneCloudSave::GetSlotIdsResult>::Run([folder = SlotFolder()] {
        HalvaneCloudSave::GetSlotIdsResult result;
        // Makes the list present before the search, so a missing folder yields an empty list and
        // not an absent one.
        result.slotIds.emplace();
        std::error_code error;
        // With an error code the constructor doesn't throw. If the folder can't be opened it sets
        // the code, and the loop below is never entered.
        std::filesystem::directory_iterator file(folder, error);
        for (; !error && file != std::filesystem::directory_iterator(); file.increment(error))
            if (!file->path().has_extension())  // copies and half-written files have one
                result.slotIds->push_back(file->path().filename().string());
        // Directory iteration has no specified order; sorting makes the answer the same from call
        // to call.
        std::sort(result.slotIds->begin(), result.slotIds->end());
        return result;
    });
}

SdkTask<HalvaneCloudSave::SaveSlotResult> HalvaneSdkDummyImpl::SaveSlot(
    const std::string& slotId, HalvaneCloudSave::SlotInfo slotInfo) {
    HvLog::Log("SaveSlot: ", slotId);
    return SdkTask<HalvaneCloudSave::SaveSlotResult>::Run(
        [slotId, folder = SlotFolder(), info = std::move(slotInfo)] {
            HalvaneCloudSave::SaveSlotResult result;
            // A slot saved without data becomes an empty file, which GetSlotIds then lists like
            // the others.
            const HalvaneCloudSave::Bytes bytes = info.data.value_or(HalvaneCloudSave::Bytes{});
            // Has to come before the name is joined to the folder: an absolute path on the right
            // of "/" would replace the folder, and ".." would lead out of it.
            if (!data::isPlainName(slotId)) {
                result.status = CloudStatus::ErrorValidation;
            } else if (!data::write(folder / slotId, data::asContent(bytes))) {
                result.status = failedDisk();
            }
            // After a successful write the result goes back just as it was constructed.
            return result;
        });
}

SdkTask<HalvaneCloudSave::ReadSlotResult> HalvaneSdkDummyImpl::ReadSlot(const std::string& slotId) {
    HvLog::Log("ReadSlot: ", slotId);
    // The name is captured by value because the caller's string may be gone by the time the task
    // runs.
    return SdkTask<HalvaneCloudSave::ReadSlotResult>::Run([slotId, folder = SlotFolder()] {
        HalvaneCloudSave::ReadSlotResult result;
        std::error_code error;
        if (!data::isPlainName(slotId)) {
            result.status = CloudStatus::ErrorValidation;
        } else if (const auto content = data::read(folder / slotId)) {
            // emplace makes the data present even if the content is empty, which keeps an empty
            // slot apart from a failed read.
            result.slotInfo.data.emplace(content->begin(), content->end());
        } else {
            // Asked only after the read has failed, to tell a missing slot from an unreadable one.
            // If the check itself fails, error is set and the slot counts as there; otherwise the
            // game could take a slot that exists for an unknown one. The order matters, since
            // exists() fills error before the right side tests it.
            const bool isThere = std::filesystem::exists(folder / slotId, error) || error;
            result.status = isThere ? failedDisk() : CloudStatus::ErrorUnknownSlotId;
        }
        return result;
    });
}

// Deleting a slot that doesn't exist succeeds: remove() then returns false without setting the
// error code, and only the code is tested.
SdkTask<HalvaneCloudSave::DeleteSlotResult> HalvaneSdkDummyImpl::DeleteSlot(
    const std::string& slotId) {
    HvLog::Log("DeleteSlot: ", slotId);
    return SdkTask<HalvaneCloudSave::DeleteSlotResult>::Run([slotId, folder = SlotFolder()] {
        HalvaneCloudSave::DeleteSlotResult result;
        std::error_code error;
        if (!data::isPlainName(slotId)) {
            result.status = CloudStatus::ErrorValidation;
        } else if (std::filesystem::remove(folder / slotId, error); error) {
            // Answers at once with the system's own message, without the pause that failedDisk()
            // makes.
            result.status = CloudStatus::ErrorIO;
            result.errorDescription = error.message();
        }
        return result;
    });
}

// The chosen resolution is ignored and no file is touched: a slot is a single file here, with no
// second copy to choose between.
SdkTask<HalvaneCloudSave::ResolveConflictResult> HalvaneSdkDummyImpl::ResolveConflict(
    const std::string& slotId, HalvaneCloudSave::CloudSaveResolution) {
    HvLog::Log("ResolveConflict: ", slotId);
    return SdkTask<HalvaneCloudSave::ResolveConflictResult>::Run(
        [] { return HalvaneCloudSave::ResolveConflictResult{}; });
}

// --- Stats of this class itself; the service's are those that GetStats() hands out

void HalvaneSdkDummyImpl::SubmitStat(const Halvane::Stats::StatItem& statItem) {
    HvLog::Log("HalvaneSdkDummyImpl SubmitStat statName ", statItem.name, " statValue ",
               statItem.value);
}
SdkTask<Halvane::Stats::SubmitStatResult> HalvaneSdkDummyImpl::SubmitStatNow(
    const Halvane::Stats::StatItem& statItem) {
    HvLog::Log("HalvaneSdkDummyImpl SubmitStatNow statValue ", statItem.value, " statName ",
               statItem.name);
    return SdkTask<Halvane::Stats::SubmitStatResult>::Run(
        [] { return Halvane::Stats::SubmitStatResult(); });
}
SdkTask<Halvane::Stats::AggregatedStatResult> HalvaneSdkDummyImpl::GetAggregatedStat(
    const std::string& statName) {
    HvLog::Log("HalvaneSdkDummyImpl GetAggregatedStat statValue ", statName);
    return SdkTask<Halvane::Stats::AggregatedStatResult>::Run(
        [] { return Halvane::Stats::AggregatedStatResult(); });
}

// --- What there is nothing behind

void HalvaneSdkDummyImpl::ShowHalvaneMenu(int) {
    HvLog::Log("HalvaneSdkDummyImpl ShowHalvaneMenu.");
}
void HalvaneSdkDummyImpl::HideHalvaneMenu() { HvLog::Log("HalvaneSdkDummyImpl HideHalvaneMenu."); }
void HalvaneSdkDummyImpl::ShowHalvaneAccessButton() {
    HvLog::Log("HalvaneSdkDummyImpl ShowHalvaneAccessButton.");
}
void HalvaneSdkDummyImpl::HideHalvaneAccessButton() {
    HvLog::Log("HalvaneSdkDummyImpl HideHalvaneAccessButton.");
}
void HalvaneSdkDummyImpl::SetLocale(const HalvaneSdk::Locale&) {
    HvLog::Log("HalvaneSdkDummyImpl SetLocale.");
}
void HalvaneSdkDummyImpl::SetupCrashReporter() {
    HvLog::Log("HalvaneSdkDummyImpl SetupCrashReporter.");
}

SdkApi::CrashReporterConfig HalvaneSdkDummyImpl::GetCrashReporterConfig() {
    const auto file = assets::find("settings", "service");
    const Json settings = file.empty() ? Json() : assets::readJson(file);
    // The braces fill projectId, guid and abList in the order of their declaration, so reordering
    // those fields would change the meaning here. The guid is the same for every player, and there
    // are no test groups.
    return {settings["crashReportProject"].toText(), "guid1", {}};
}

void HalvaneSdkDummyImpl::LogHandledException(const std::exception&) {
    HvLog::Log("HalvaneSdkDummyImpl LogHandledException");
}
void HalvaneSdkDummyImpl::LeaveBreadcrumb(const std::string&) {
    HvLog::Log("HalvaneSdkDummyImpl LeaveBreadcrumb.");
}
void HalvaneSdkDummyImpl::UpdateCrashReporterConfig() {
    HvLog::Log("HalvaneSdkDummyImpl UpdateCrashReporterConfig.");
}
void HalvaneSdkDummyImpl::OnPushToken(const std::string&) { HvLog::Log("OnPushToken: arrived"); }
void HalvaneSdkDummyImpl::OnMessagingEvent(HalvaneMessaging::MessagingEventType eventType,
                                           const std::string&) {
    // Logs only the kind of the event; the JSON that came with it is dropped.
    HvLog::Log("OnMessagingEvent: ", HalvaneMessaging::NameOf(eventType));
}
void HalvaneSdkDummyImpl::OnDeeplinkReceived(const std::string& deepLinkURL, bool) {
    HvLog::Log("OnDeeplinkReceived: ", deepLinkURL);
}
void HalvaneSdkDummyImpl::SendCLEvent(const std::string& clTypeName,
                                      const std::string& eventDataJson) {
    HvLog::Log("HalvaneSdkDummyImpl SendCLEvent: ", clTypeName, " ", eventDataJson);
}
void HalvaneSdkDummyImpl::LogInGameEvent(const InGameEvent& inGameEvent) {
    // ToJson() is virtual, so the reference brings out the properties of the concrete event.
    HvLog::Log("HalvaneSdkDummyImpl LogInGameEvent: ", inGameEvent.name, " ", inGameEvent.ToJson());
}

// Makes a new object at each call, unlike HalvaneSdkImpl, which keeps one. The object has no
// state, so nothing is lost between calls.
std::shared_ptr<SdkApi::Leaderboards> HalvaneSdkDummyImpl::GetLeaderboards() {
    return std::make_unique<DummyLeaderboards>();
}
std::shared_ptr<SdkApi::Stats> HalvaneSdkDummyImpl::GetStats() {
    return std::make_unique<DummyHalvaneStats>();
}
std::unique_ptr<SdkApi::SecondScreenInputController>
HalvaneSdkDummyImpl::GetSecondScreenInputController() {
    return std::make_unique<DummyHalvaneSecondScreenInputController>();
}

}  // namespace Halvane
