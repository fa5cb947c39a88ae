#include "game/platform/cloud_save_conflict_resolution_menu.h"

#include <ctime>

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/actors/player_global.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/core/game_tools.h"
#include "game/core/setup_scene.h"
#include "game/story/dialogue_manager.h"
#include "game/ui/ui_menu_pause_controller.h"

COMPONENT(CloudSaveConflictResolutionMenu, Component,
          FIELDS(logoDisplay, canvas, localButton, remoteButton, saveHeaderText, saveSubHeaderText,
                 configHeaderText, configSubHeaderText, localButtonTimestampText,
                 remoteButtonTimestampText, localButtonDeviceText, remoteButtonDeviceText,
                 useSaveLocalText, useSaveRemoteText, useConfigLocalText, useConfigRemoteText)
              CALLS(SelectLocal, SelectRemote))

using Language = DialogueManager::Language;

namespace {

/// How dates and times are written where the player's language is spoken.
struct Culture {
    const char* name;
    const char* dateAndTime;  // for strftime
};

Culture cultureOf(Language language) {
    switch (language) {
        case Language::French: return {"fr-FR", "%d/%m/%Y %H:%M:%S"};
        case Language::German: return {"de-DE", "%d.%m.%Y %H:%M:%S"};
        case Language::Spanish: return {"es-ES", "%-d/%-m/%Y %-H:%M:%S"};
        case Language::Portuguese: return {"pt-PT", "%d/%m/%Y %H:%M:%S"};
        case Language::Russian: return {"ru-RU", "%d.%m.%Y %-H:%M:%S"};
        case Language::Japanese: return {"ja-JP", "%Y/%m/%d %-H:%M:%S"};
        case Language::Korean: return {"ko-KR", "%Y-%m-%d %-H:%M:%S"};
        case Language::Chinese: return {"zh-TW", "%Y/%-m/%-d %H:%M:%S"};
        case Language::Chinese_Simplified: return {"zh-CN", "%Y/%-m/%-d %-H:%M:%S"};
        case Language::Italian: return {"it-IT", "%d/%m/%Y %H:%M:%S"};
        case Language::Turkish: return {"tr-TR", "%-d.%m.%Y %H:%M:%S"};
        case Language::Polish: return {"pl-PL", "%d.%m.%Y %H:%M:%S"};
        case Language::SpanishLatAm: return {"es-419", "%-d/%-m/%Y %-H:%M:%S"};
        default: return {"en-US", "%-m/%-d/%Y %-I:%M:%S %p"};
    }
}

Culture CreateCultureInfo() {
    const Culture culture = cultureOf(DialogueManager::GetCurrentLanguage());
    logInfo("[BRQX] CultureInfo for DateTime format: ", culture.name);
    return culture;
}

/// From "2021-07-20T12:34:56.1234567Z" to the player's own time; as it is when it isn't one.
std::string localTime(const std::string& stamp) {
    std::tm utc{};
    if (!strptime(stamp.c_str(), "%Y-%m-%dT%H:%M:%S", &utc)) return stamp;
    const std::time_t moment = timegm(&utc);
    std::tm local{};
    localtime_r(&moment, &local);
    char text[64];
    const std::size_t length =
        std::strftime(text, sizeof text, CreateCultureInfo().dateAndTime, &local);
    return {text, length};
}

void show(std::initializer_list<Ref<Text>> texts, bool on) {
    for (const Ref<Text>& text : texts)
        if (text) text->object().setOn(on);
}

void write(const Ref<Text>& to, const std::string& text) {
    if (to) to->text = text;
}

}  // namespace

void CloudSaveConflictResolutionMenu::onCreate() {
    // The first scene comes again after a change of profile; the menu from the first time lives on.
    if (first) return object().destroy();
    first = this;
    object().keepAcrossLoads();
}

void CloudSaveConflictResolutionMenu::onDestroy() {
    if (first == this) first = nullptr;
}

void CloudSaveConflictResolutionMenu::onStart() {
    if (localButton) localButton->clicked.join(this, [this] { SelectLocal(); });
    if (remoteButton) remoteButton->clicked.join(this, [this] { SelectRemote(); });
}

void CloudSaveConflictResolutionMenu::select(State choice) {
    if (state == State::UNDECIDED) state = choice;
}

/// One that is not going to be played holds nothing up.
bool CloudSaveConflictResolutionMenu::logoIsFinished() const {
    return !logoDisplay || !logoDisplay->started || logoDisplay->finished;
}

void CloudSaveConflictResolutionMenu::onFrame() {
    if (!showMenuRequested || !logoIsFinished()) return;
    showMenuRequested = false;
    SetMenuActive();
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_PauseMenu();
    GameTools::SetGameTimeScale(0);
}

void CloudSaveConflictResolutionMenu::SetMenuActive() {
    if (canvas) canvas->setOn(true);
}

CloudSaveConflictResolutionMenu::Stamp CloudSaveConflictResolutionMenu::readStamp(
    const HalvaneCloudSave::SlotInfo& copy, bool isConfig) {
    if (!copy.data) return {};
    try {
        if (isConfig) {
            const auto record = GameConfig::Config::FromBytes(*copy.data);
            return {localTime(record.timeStamp), record.deviceModel};
        }
        const auto record = GameSave::GameSaveData::FromBytes(*copy.data);
        return {localTime(record.timeStamp), record.deviceModel};
    } catch (const std::exception& problem) {
        // The player can still choose the other one.
        logInfo("A copy of the slot can't be read: ", problem.what());
        return {};
    }
}

void CloudSaveConflictResolutionMenu::PopulateMenuInfo(
    const HalvaneCloudSave::ConflictResolution& conflict, const std::string& slotName) {
    const bool isConfig = slotName == "CONFIG";
    show({saveHeaderText, saveSubHeaderText, useSaveLocalText, useSaveRemoteText}, !isConfig);
    show({configHeaderText, configSubHeaderText, useConfigLocalText, useConfigRemoteText},
         isConfig);

    const Stamp local = readStamp(conflict.local, isConfig);
    const Stamp remote = readStamp(conflict.remote, isConfig);
    write(localButtonTimestampText, local.time);
    write(localButtonDeviceText, local.device);
    write(remoteButtonTimestampText, remote.time);
    write(remoteButtonDeviceText, remote.device);
    for (const Ref<Text>& text : {localButtonTimestampText, remoteButtonTimestampText})
        if (text) text->font = DialogueManager::GetCurrentDialogueFont();
}

void CloudSaveConflictResolutionMenu::CloseAndResetMenu() {
    if (canvas) canvas->setOn(false);
    state = State::UNDECIDED;
    show({saveHeaderText, saveSubHeaderText, configHeaderText, configSubHeaderText}, false);
    const auto& pauseMenu = UIMenuPauseController::instance;
    if (!pauseMenu || !pauseMenu->paused) {
        GameTools::SetGameTimeScale(1);
        if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_PauseMenu();
    }
    menuOwned = false;
}
