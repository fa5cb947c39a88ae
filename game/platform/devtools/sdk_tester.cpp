/*
 * Connects buttons of a test scene to calls of the service's SDK and shows the outcome in one
 * debug text. onStart binds the buttons by name; calls that have to wait run as routines, which
 * start a task, await completed(task) and only then read the result. The cloud save routines all
 * work on the same slot, so each sees what another has left there. Every ShowDebugText replaces
 * the message before it, and longer runs therefore write their steps to the log too.
 * GameAppEventHandler works apart from this and shows the service's UI events in another text.
 */
#include "game/platform/devtools/sdk_tester.h"

#include <ctime>

#include "engine/core/random.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/platform/sdk/halvane_cloud_save.h"
#include "game/platform/sdk/halvane_sdk.h"
#include "game/platform/sdk/service_events.h"
#include "game/platform/sdk/social.h"
#include "game/platform/sdk/status_names.h"

COMPONENT(SdkTester, Component, FIELDS(leaderboardsPanel) CALLS(ShowLeaderboard, GetSdkVersion))
COMPONENT(GameAppEventHandler, Component)

using namespace Halvane;
using Bytes = HalvaneCloudSave::Bytes;

namespace {

// Shared by all slot routines: the save and read loop overwrites what saveSlot wrote, and
// deleteSlot removes either.
const std::string slotId = "highscores";

/// Finds the button and lets it call.
void bind(Component& owner, const char* name, std::function<void()> call) {
    // A button that the scene doesn't have is passed over without a word, so a scene may offer
    // just some of the tests.
    const SceneObject* object = world().find(name);
    Button* button = object ? object->get<Button>() : nullptr;
    if (button) button->clicked.join(&owner, std::move(call));
}

// The bytes are taken as characters without any decoding. Absent data reads "null", while present
// but empty data gives an empty string.
std::string asText(const std::optional<Bytes>& data) {
    return data ? std::string(data->begin(), data->end()) : "null";
}

/// As large as a slot of the game may get.
std::string randomPayload() {
    // One byte a letter. saveSlot puts its greeting in front, so the content it sends is somewhat
    // longer than this.
    constexpr int length = 768000;
    static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890";
    std::string payload;
    for (int i = 0; i < length; ++i)
        payload += letters[std::size_t(chance().range(0, int(letters.size())))];
    return payload;
}

}  // namespace

// The names must match the objects in the scene. Coroutines go through startRoutine, while plain
// calls run directly in the click.
void SdkTester::onStart() {
    logInfo("SdkTester start found this.gameObject=", object().name);
    bind(*this, "showHalvaneUi", [this] { showHalvaneUi(); });
    bind(*this, "hideHalvaneUi", [this] { hideHalvaneUi(); });
    bind(*this, "setLocale", [this] { setLocale(); });
    bind(*this, "saveSlot", [this] { startRoutine(saveSlot()); });
    bind(*this, "readSlot", [this] { startRoutine(readSlot()); });
    bind(*this, "deleteSlot", [this] { startRoutine(deleteSlot()); });
    bind(*this, "getSlotIds", [this] { startRoutine(getSlotIds()); });
    bind(*this, "resolveConflict", [this] { startRoutine(resolveConflict()); });
    bind(*this, "saveReadLoop", [this] { startRoutine(saveReadLoop()); });
    bind(*this, "getCurrentPlayer", [this] { getCurrentPlayer(); });
    bind(*this, "getPlayerIdentities", [this] { startRoutine(getPlayerIdentities()); });
    bind(*this, "sendInGameEvents", [this] { sendInGameEvents(); });
}

void SdkTester::ShowDebugText(std::string text) {
    constexpr std::size_t longest = 200;
    // The number in brackets is the full length, because the right side is built before `text` is
    // replaced: 768100 characters become the first 200 and " ...(768100)". This keeps the large
    // slot contents out of the UI.
    if (text.size() > longest)
        text = text.substr(0, longest) + " ...(" + std::to_string(text.size()) + ")";
    const SceneObject* object = world().find("debugText");
    if (Text* shown = object ? object->get<Text>() : nullptr) shown->text = text;
}

void SdkTester::ShowLeaderboard() {
    if (leaderboardsPanel) leaderboardsPanel->setOn(true);
}

void SdkTester::GetSdkVersion() { ShowDebugText("SDK version is " + HalvaneSdk::GetSdkVersion()); }

void SdkTester::showHalvaneUi() { HalvaneSdk::ShowHalvaneAccessButton(); }

void SdkTester::hideHalvaneUi() {
    ShowDebugText("calling HalvaneSdk.HideHalvaneAccessButton");
    HalvaneSdk::HideHalvaneAccessButton();
}

void SdkTester::setLocale() {
    ShowDebugText("calling HalvaneSdk.SetLocale");
    HalvaneSdk::SetLocale({"en", "US", ""});
}

// --- Slots

Routine SdkTester::saveSlot() {
    ShowDebugText("calling HalvaneSdk.SaveSlot");
    const std::time_t now = std::time(nullptr);
    // The text of std::ctime ends with a line break, so the payload begins on a second line after
    // " - ". It lives in a static buffer and is copied into the string right here.
    const std::string content =
        text::join("Hello world! Now ", std::ctime(&now), " - ", randomPayload());
    const auto task =
        HalvaneCloudSave::SaveSlot(slotId, {Bytes(content.begin(), content.end()), {}});
    // The result may be read only after this wait; each routine here keeps to that order.
    co_await completed(task);
    const auto& result = task.GetResult();
    ShowDebugText("SaveSlot status: " + HalvaneCloudSave::NameOf(result.status) +
                  " errorDecription: " + result.errorDescription);
    // The conflict is settled within the same routine, so the status of ResolveConflict soon
    // replaces that of the save.
    if (result.status == HalvaneCloudSave::CloudSaveStatus::SlotConflict)
        co_await resolveConflict();
}

Routine SdkTester::readSlot() {
    ShowDebugText("calling HalvaneSdk.ReadSlot");
    const auto task = HalvaneCloudSave::ReadSlot(slotId);
    co_await completed(task);
    const auto& result = task.GetResult();
    const std::string status = HalvaneCloudSave::NameOf(result.status);
    // Used for the slot itself and for both sides of a conflict; a slot without a server time
    // shows "null".
    const auto stamp = [](const HalvaneCloudSave::SlotInfo& slot) {
        return slot.serverSyncTimestamp.value_or("null");
    };
    ShowDebugText("ReadSlot status: " + status + " errorDesc: " + result.errorDescription +
                  " timestamp: " + stamp(result.slotInfo) +
                  " data: " + asText(result.slotInfo.data));
    // Replaces the text just shown: in a conflict the two timestamps, local first and remote
    // second, are what stays on the screen.
    if (result.conflictResolution)
        ShowDebugText("read status: " + status + ", " + stamp(result.conflictResolution->local) +
                      ", remote.timestamp: " + stamp(result.conflictResolution->remote));
}

Routine SdkTester::deleteSlot() {
    ShowDebugText("calling HalvaneSdk.DeleteSlot");
    const auto task = HalvaneCloudSave::DeleteSlot(slotId);
    co_await completed(task);
    ShowDebugText("DeleteSlot status: " + HalvaneCloudSave::NameOf(task.GetResult().status) +
                  " errorDesc: " + task.GetResult().errorDescription);
}

// Reached from its own button and from saveSlot. It asks to keep the local version without
// comparing the two, so the remote one is given up.
Routine SdkTester::resolveConflict() {
    ShowDebugText("calling HalvaneSdk.ResolveConflict");
    const auto task =
        HalvaneCloudSave::ResolveConflict(slotId, HalvaneCloudSave::CloudSaveResolution::KeepLocal);
    co_await completed(task);
    ShowDebugText("ResolveConflict status: " + HalvaneCloudSave::NameOf(task.GetResult().status));
}

Routine SdkTester::getSlotIds() {
    ShowDebugText("calling HalvaneSdk.GetSlotIds");
    const auto task = HalvaneCloudSave::GetSlotIds();
    co_await completed(task);
    std::string shown = "GetSlotIds status: " + HalvaneCloudSave::NameOf(task.GetResult().status);
    // The list may be absent, and then only the status is shown; an empty list shows "[]". Each id
    // is followed by a comma, as in "[highscores, ]".
    if (const auto& ids = task.GetResult().slotIds) {
        shown += '[';
        for (const std::string& id : *ids) shown += id + ", ";
        shown += ']';
    }
    ShowDebugText(shown);
}

/// Writes a number and reads it back, twenty times over.
Routine SdkTester::saveReadLoop() {
    constexpr int rounds = 20;
    ShowDebugText("start SaveReadLoopTest");
    // The sent number has 64 bits and the one read back 32. That is enough for these rounds: the
    // score runs 20, 41, 84 and so on, and reaches 11534315 in the twentieth.
    std::int64_t score = 10;
    std::int32_t found = 0;
    bool holds = true;
    for (int i = 0; i < rounds && holds; ++i) {
        ShowDebugText(text::join("SaveReadLoopTest Loop ", i));
        // Adding the round makes the bytes differ from a mere doubling, and each round's number
        // differs from the last, so stale data from an earlier round doesn't pass.
        score = score * 2 + i;
        Bytes bytes;
        // Eight bytes, the lowest first: 346 becomes 90, 1 and six zeros. The reading side below
        // depends on this order.
        for (int shift = 0; shift < 64; shift += 8) bytes.push_back(std::uint8_t(score >> shift));
        logInfo("calling HalvaneSdk.SaveSlot(", slotId, ", ", score, ")");
        logInfo("   bytes: ", HalvaneCloudSave::BytesAsString(bytes));
        const auto saved = HalvaneCloudSave::SaveSlot(slotId, {bytes, {}});
        co_await completed(saved);
        logInfo("SaveSlot status: ", HalvaneCloudSave::NameOf(saved.GetResult().status));

        logInfo("calling HalvaneSdk.ReadSlot(", slotId, ")");
        const auto read = HalvaneCloudSave::ReadSlot(slotId);
        co_await completed(read);
        const auto& result = read.GetResult();
        logInfo("ReadSlot status: ", HalvaneCloudSave::NameOf(result.status));
        logInfo("ReadSlot serverSyncTimestamp: ",
                result.slotInfo.serverSyncTimestamp.value_or("null"));
        // Without data the loop below adds nothing and `found` stays 0, which can't equal a score
        // of 20 or more, so the test fails instead of stopping on a missing value.
        const Bytes back = result.slotInfo.data.value_or(Bytes());
        logInfo("ReadSlot data bytes: ", HalvaneCloudSave::BytesAsString(result.slotInfo.data));
        found = 0;
        // The lower four bytes are put together again: 90 + (1 << 8) is 346. Fewer than four are
        // accepted, the rest counting as zero. The shift is done unsigned so that a high top byte
        // doesn't overflow a signed int.
        for (std::size_t at = 0; at < 4 && at < back.size(); ++at)
            found |= std::int32_t(std::uint32_t(back[at]) << (8 * at));
        logInfo("ReadSlot data int  : ", found);
        // The statuses above are only logged; the number alone decides. A mismatch ends the loop
        // before the score changes again, so the final text shows the very pair that differed.
        holds = found == score;
    }
    ShowDebugText(text::join("SaveReadLoopTest result :", holds ? "passed" : "fail",
                             "\n Saved : ", score, "\n Read  : ", found));
}

// --- Players

void SdkTester::getCurrentPlayer() {
    logInfo("calling GetCurrentPlayer");
    const auto player = HalvanePlayerIdentity::GetCurrentPlayer();
    // No player and a player without a handle look different: the first shows "null", the second
    // an empty handle.
    const std::string shown = player ? "Current player: playerId=" + player->playerId +
                                           ", handle=" + player->handle.value_or("")
                                     : "Current player: null";
    logInfo(shown);
    ShowDebugText(shown);
}

Routine SdkTester::getPlayerIdentities() {
    // The last id is there to show how an unknown player is reported among the others.
    const std::vector<std::string> ids = {"player-1", "player-2", "player-3", "notfound"};
    std::string all;
    for (const std::string& id : ids) all += (all.empty() ? "" : ", ") + id;
    logInfo("calling GetPlayerIdentities ", all);
    const auto task = HalvanePlayerIdentity::GetPlayerIdentities(ids);
    co_await completed(task);
    const GetPlayerIdentitiesResult& result = task.GetResult();
    const std::string status = statusName(result.status);
    // A failed request as a whole ends here, with the description if there is one. Errors of
    // single players are handled further down.
    if (result.status != RequestStatus::Ok) {
        logInfo("Status: ", status);
        ShowDebugText("GetPlayerIdentities() returned status=" + status +
                      (result.description ? ", description=" + *result.description : ""));
        co_return;
    }
    // An Ok status doesn't spare this check, since the map is optional and is read through below.
    if (!result.identities) {
        logInfo("Bug! result.identities is null when status is Ok");
        ShowDebugText("Unexpected! result.identities is null when status is Ok");
        co_return;
    }
    logInfo("Got result.identities");
    std::string shown = "GetPlayerIdentities() returned [ ";
    // Goes by the ids that were asked for and not by the map, so the output keeps their order and
    // an id missing from the answer still gets its line.
    for (const std::string& id : ids) {
        const auto found = result.identities->find(id);
        shown += id + ": ";
        // The order of the tests matters: the end of the map must be ruled out before `found` is
        // read, and an Ok entry without an identity before the last branch reads it.
        if (found == result.identities->end() ||
            (found->second.status == PlayerIdentityStatus::Ok && !found->second.playerIdentity))
            shown += "UNEXPECTED null playerIdentity";
        else if (found->second.status != PlayerIdentityStatus::Ok)
            shown += "error=" + statusName(found->second.status);
        else
            shown += "playerId=" + found->second.playerIdentity->playerId +
                     ", handle=" + found->second.playerIdentity->handle.value_or("");
        shown += '\n';
    }
    ShowDebugText(shown + " ]");
}

// --- Events

void SdkTester::sendInGameEvents() {
    ShowDebugText(
        "sending mulitple inGameEvents (Start, FirstTimeUserExperienceStart, "
        "FirstTimeUserExperienceStepComplete, ProgressCheckpointComplete, GameComplete, Custom)");
    // The event is logged before it is sent, so the log still names it if the call doesn't come
    // back.
    const auto send = [](const InGameEvent& event) {
        logInfo("Sending ", event.name, " - ", event.ToJson());
        HalvaneSdk::LogInGameEvent(event);
    };
    send(NewGameStart());
    send(FirstTimeUserExperienceStart());
    send(FirstTimeUserExperienceStepComplete(1, "TestStep", "This is just a Test step."));
    send(FirstTimeUserExperienceComplete());
    send(ProgressCheckpointComplete(1, "TestCheckpoint", "TEST", "A Test checkpoint"));
    send(GameComplete());
    // Custom events take their JSON as ready text; the raw literals keep its quotes free of
    // backslashes.
    send(Custom(
        "game.inGame.Action",
        R"({"actionName":"dummy","actionReceiver":"no_one","actionOutcome":"success","count":1})"));
    send(Custom("inGame.Failure",
                R"({"failureType":"puzzle","failureName":"puzzle_01","failureOutcome":"failed"})"));
    send(Custom("badJsonEvent", "{{}"));  // the service has to bear it
}

void GameAppEventHandler::onStart() {
    // Holds no reference to the handler and looks up its text at each event, so it can outlive the
    // scene it was registered in. If no such text exists at that moment, the event is dropped.
    struct Receiver : HalvaneEventReceiver {
        static void show(const char* event) {
            const SceneObject* object = world().find("event");
            if (Text* text = object ? object->get<Text>() : nullptr) text->text = event;
        }
        void OnHalvaneUIVisible() override { show("event=OnHalvaneUIVisible"); }
        void OnHalvaneUIHidden() override { show("event=OnHalvaneUIHidden"); }
        // Left empty on purpose of display: changes of the user's state write nothing to the event
        // text.
        void OnUserStateChange(const HalvaneSdk::HalvaneSdkState&) override {}
    };
    Halvane::Event::RegisterEventReceiver(std::make_shared<Receiver>());
}
