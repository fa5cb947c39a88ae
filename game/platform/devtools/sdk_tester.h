#pragma once
#include "engine/engine.h"

/// Tries out the service by hand: a button for each of its calls, and the answer as text. The buttons
/// and texts are found in the scene by their names.
class SdkTester : public Component {
public:
    Ref<SceneObject> leaderboardsPanel;

    static void ShowDebugText(std::string text);
    void ShowLeaderboard();
    void GetSdkVersion();

    void onStart() override;

private:
    void showHalvaneUi();
    void hideHalvaneUi();
    void setLocale();
    Routine saveSlot();
    Routine readSlot();
    Routine deleteSlot();
    Routine resolveConflict();
    Routine getSlotIds();
    Routine saveReadLoop();
    void getCurrentPlayer();
    Routine getPlayerIdentities();
    void sendInGameEvents();
};

/// Shows the service's own events: it comes over the game, and goes.
class GameAppEventHandler : public Component {
public:
    void onStart() override;
};
