#pragma once
#include "engine/engine.h"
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

    Ref<SetupLogoDisplay> logoDisplay;  // the menu waits for it
    Ref<SceneObject> canvas;
    Ref<Button> localButton, remoteButton;
    Ref<Text> saveHeaderText, saveSubHeaderText, configHeaderText, configSubHeaderText;
    Ref<Text> localButtonTimestampText, remoteButtonTimestampText;
    Ref<Text> localButtonDeviceText, remoteButtonDeviceText;
    Ref<Text> useSaveLocalText, useSaveRemoteText, useConfigLocalText, useConfigRemoteText;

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

    // The first choice counts.
    void SelectLocal() { select(State::KEEP_LOCAL); }
    void SelectRemote() { select(State::KEEP_REMOTE); }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    struct Stamp {
        std::string time, device;
    };
    static Stamp readStamp(const HalvaneCloudSave::SlotInfo& copy, bool isConfig);
    void select(State choice);
    bool logoIsFinished() const;
    static inline Ref<CloudSaveConflictResolutionMenu> first;
};
