/*
 * Shows two copies of a slot side by side and keeps the player's choice in state until the menu is
 * closed. ShowMenu only leaves a request; onFrame opens the canvas once the logo is out of the
 * way, and from then on clicks, keys or pad lead to select. PopulateMenuInfo decodes both copies
 * just to show their time and device. CloseAndResetMenu discards the choice and frees the menu for
 * the next owner, so the choice has to be read before it.
 */
#include "game/platform/cloud_save_conflict_resolution_menu.h"

#include <ctime>

#include "engine/core/living.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_time.h"
#include "game/core/stored_records.h"
#include "game/platform/setup_logo_display.h"

COMPONENT(CloudSaveConflictResolutionMenu, Component,
          FIELDS(logoDisplay, canvas, localButton, remoteButton, saveHeaderText, saveSubHeaderText,
                 configHeaderText, configSubHeaderText, localButtonTimestampText,
                 remoteButtonTimestampText, localButtonDeviceText, remoteButtonDeviceText,
                 useSaveLocalText, useSaveRemoteText, useConfigLocalText, useConfigRemoteText,
                 awaitsService) CALLS(SelectLocal, SelectRemote))

namespace {

/// From "2021-07-20T12:34:56.1234567Z" to the player's own time; none when it isn't a time.
std::string localTime(const std::string& stamp) {
    // Zeroed first, since strptime sets only the fields that its format names.
    std::tm utc{};
    // Parsing ends after the seconds, so the fraction and the "Z" are left unread and don't count
    // as a mismatch.
    if (!strptime(stamp.c_str(), "%Y-%m-%dT%H:%M:%S", &utc)) return "";
    // The stamp is in UTC; mktime would take it for local time and shift the moment by the zone's
    // offset.
    const std::time_t moment = timegm(&utc);
    std::tm local{};
    localtime_r(&moment, &local);

    const LanguageFacts& language = factsOf(DialogueManager::GetCurrentLanguage());
    logInfo("[BRQX] CultureInfo for DateTime format: ", language.culture);
    std::string form = language.dateAndTime;
    // The language's own word goes in before strftime runs, which would otherwise take "%p" from
    // the C locale. Hours 0 to 11 give the morning word, 12 to 23 the afternoon one.
    if (const auto half = form.find("%p"); half != form.npos)
        form.replace(half, 2, local.tm_hour < 12 ? language.morning : language.afternoon);
    char text[64];
    // strftime returns the count of characters written, or 0 when they don't fit; the string is
    // then empty and the caller keeps its dash.
    return {text, std::strftime(text, sizeof text, form.c_str(), &local)};
}

/// When and where a copy was written.
struct Origin {
    std::string time = "—", device;
};

template <class Record>
Origin originOf(const std::optional<Record>& record) {
    Origin origin;
    if (!record) return origin;  // the player can still choose this copy, or the other
    // The dash stays when the stamp can't be read, while the device is still shown.
    if (const std::string time = localTime(record->timeStamp); !time.empty()) origin.time = time;
    origin.device = record->deviceModel;
    return origin;
}

Origin originOf(const HalvaneCloudSave::SlotInfo& copy, bool isConfig) {
    using Menu = CloudSaveConflictResolutionMenu;
    // A copy without data is decoded as an empty array of bytes, so it needs no branch of its own.
    const HalvaneCloudSave::Bytes bytes = copy.data.value_or(HalvaneCloudSave::Bytes());
    return isConfig ? originOf(Menu::DeserializeGameConfigData(bytes))
                    : originOf(Menu::DeserializeGameSaveData(bytes));
}

template <class Record>
std::optional<Record> deserialize(std::span<const std::uint8_t> bytes) {
    // Only a RecordError becomes "none"; any other exception goes on to the caller.
    try {
        return Record::FromBytes(bytes);
    } catch (const RecordError& problem) {
        logInfo("A copy of the slot can't be read: ", problem.what());
        return std::nullopt;
    }
}

void show(std::initializer_list<Ref<Text>> texts, bool on) {
    for (Text& text : living(texts)) text.object().setOn(on);
}

void write(const Ref<Text>& to, const std::string& text) {
    if (to) to->text = text;
}

}  // namespace

void CloudSaveConflictResolutionMenu::onCreate() {
    // The first scene comes again after a change of profile; the menu from the first time lives on.
    if (instance) return object().destroy();
    instance = this;
    object().keepAcrossLoads();
}

void CloudSaveConflictResolutionMenu::onStart() {
    need(*this, canvas, localButton, remoteButton);
    localButton->clicked.join(this, [this] { SelectLocal(); });
    remoteButton->clicked.join(this, [this] { SelectRemote(); });
}

void CloudSaveConflictResolutionMenu::select(State choice) {
    // Once decided, later clicks change nothing until CloseAndResetMenu sets UNDECIDED again.
    if (state == State::UNDECIDED) state = choice;
}

std::optional<GameConfig::Config> CloudSaveConflictResolutionMenu::DeserializeGameConfigData(
    std::span<const std::uint8_t> bytes) {
    return deserialize<GameConfig::Config>(bytes);
}

std::optional<GameSave::GameSaveData> CloudSaveConflictResolutionMenu::DeserializeGameSaveData(
    std::span<const std::uint8_t> bytes) {
    return deserialize<GameSave::GameSaveData>(bytes);
}

// --- Showing

/// One that is not going to be played holds nothing up.
bool CloudSaveConflictResolutionMenu::logoIsFinished() const {
    return !logoDisplay || !logoDisplay->started || logoDisplay->finished;
}

void CloudSaveConflictResolutionMenu::onFrame() {
    constexpr float patience = 4;
    // Keys come before the opening below, so a press in the very frame that opens the menu isn't
    // taken for a choice.
    if (IsOpen()) followKeys();
    // Counts unscaled time, because the menu holds the game's time. It falls back to 0 as soon as
    // the state is UNDECIDED again, which also switches the notice off; a choice that nobody has
    // collected after 4 seconds switches it on.
    waitedFor = state == State::UNDECIDED ? 0 : waitedFor + Clock::unscaledFrameTime();
    if (awaitsService) awaitsService->setOn(waitedFor > patience);
    // The request waits here for as long as the logo runs, and is cleared on opening so that the
    // menu opens once per request.
    if (showMenuRequested && logoIsFinished()) {
        showMenuRequested = false;
        SetMenuActive();
    }
}

/// Asks the devices themselves: the game's own input layer isn't there yet at the first start.
/// Nothing is chosen at first, so that a press that was meant for the game decides nothing.
void CloudSaveConflictResolutionMenu::followKeys() {
    const auto pressed = [](std::initializer_list<Binding> controls) {
        return std::any_of(controls.begin(), controls.end(), input::wentDown);
    };
    const auto choose = [this](const Ref<Button>& button) {
        // Remembers the button for the confirming press and marks it alone, taking the mark from
        // the other.
        chosen = button;
        for (Button& one : living({localButton, remoteButton})) one.setChosen(&one == button);
    };
    // With left and right pressed in the same frame the right one wins, as it is handled last.
    if (pressed({Key::leftArrow, Key::a, PadControl::dPadLeft, PadControl::leftStickLeft}))
        choose(localButton);
    if (pressed({Key::rightArrow, Key::d, PadControl::dPadRight, PadControl::leftStickRight}))
        choose(remoteButton);
    // Comes after the directions, so a direction and a confirmation in one frame already act on
    // the new button.
    if (chosen && pressed({Key::space, Key::enter, PadControl::action1})) chosen->Click();
}

bool CloudSaveConflictResolutionMenu::IsOpen() {
    return instance && instance->canvas && instance->canvas->isOn();
}

void CloudSaveConflictResolutionMenu::SetMenuActive() {
    canvas->setOn(true);
    // Paired with the Release in CloseAndResetMenu; without that the game would stay held.
    GameTime::Hold(*this);
}

void CloudSaveConflictResolutionMenu::PopulateMenuInfo(
    const HalvaneCloudSave::ConflictResolution& conflict, const std::string& slotName) {
    // Only this exact name means the settings; every other slot is decoded and labelled as a saved
    // game.
    const bool isConfig = slotName == "CONFIG";
    // Both groups are set each time, so labels from an earlier conflict of the other kind
    // disappear.
    show({saveHeaderText, saveSubHeaderText, useSaveLocalText, useSaveRemoteText}, !isConfig);
    show({configHeaderText, configSubHeaderText, useConfigLocalText, useConfigRemoteText},
         isConfig);

    const Origin local = originOf(conflict.local, isConfig);
    const Origin remote = originOf(conflict.remote, isConfig);
    write(localButtonTimestampText, local.time);
    write(localButtonDeviceText, local.device);
    write(remoteButtonTimestampText, remote.time);
    write(remoteButtonDeviceText, remote.device);
    // The times are written in the form and words of the player's language, so they need its font.
    for (Text& text : living({localButtonTimestampText, remoteButtonTimestampText}))
        text.font = DialogueManager::GetCurrentDialogueFont();
}

void CloudSaveConflictResolutionMenu::CloseAndResetMenu() {
    canvas->setOn(false);
    state = State::UNDECIDED;
    showMenuRequested = false;
    chosen = nullptr;
    for (Button& button : living({localButton, remoteButton})) button.setChosen(false);
    show({saveHeaderText, saveSubHeaderText, configHeaderText, configSubHeaderText}, false);
    GameTime::Release(*this);
    // From here GetMenu succeeds again, with the choice and the hold on the game already cleared.
    menuOwned = false;
}
