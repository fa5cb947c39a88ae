#pragma once
#include <optional>

#include "engine/engine.h"
#include "game/core/game_config.h"
#include "game/core/game_save.h"
#include "game/platform/sdk/halvane_cloud_save.h"

class Button;
class SetupLogoDisplay;
class Text;

/// Lets the player choose between two copies of a slot: that of this device and that of the
/// service. Holds the game still while it is shown. Whoever met the conflict takes the menu, fills
/// it, reads the choice and closes it again.
class CloudSaveConflictResolutionMenu : public Component {
public:
    enum class State { UNDECIDED = -1, KEEP_LOCAL, KEEP_REMOTE };

    /// Lives from the first scene to the end of the program.
    static inline Ref<CloudSaveConflictResolutionMenu> instance;

    Ref<SetupLogoDisplay> logoDisplay;  // the menu waits for it
    Ref<SceneObject> canvas;
    Ref<Button> localButton, remoteButton;
    Ref<Text> saveHeaderText, saveSubHeaderText, configHeaderText, configSubHeaderText;
    Ref<Text> localButtonTimestampText, remoteButtonTimestampText;
    Ref<Text> localButtonDeviceText, remoteButtonDeviceText;
    Ref<Text> useSaveLocalText, useSaveRemoteText, useConfigLocalText, useConfigRemoteText;
    Ref<SceneObject> awaitsService;  // says so, when the choice isn't taken

    State state = State::UNDECIDED;
    bool showMenuRequested = false;
    bool menuOwned = false;

    /// Takes the menu; false while somebody else has it.
    bool GetMenu() { return !std::exchange(menuOwned, true); }
    void PopulateMenuInfo(const HalvaneCloudSave::ConflictResolution& conflict,
                          const std::string& slotName);
    void ShowMenu() { showMenuRequested = true; }
    void SetMenuActive();
    void CloseAndResetMenu();
    static bool IsOpen();

    // The first choice counts.
    void SelectLocal() { select(State::KEEP_LOCAL); }
    void SelectRemote() { select(State::KEEP_REMOTE); }

    // None when the bytes hold anything else.
    static std::optional<GameConfig::Config> DeserializeGameConfigData(
        std::span<const std::uint8_t> bytes);
    static std::optional<GameSave::GameSaveData> DeserializeGameSaveData(
        std::span<const std::uint8_t> bytes);

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void select(State choice);
    bool logoIsFinished() const;
    void followKeys();
    Ref<Button> chosen;   // by keys or pad
    float waitedFor = 0;  // seconds since the choice
};
