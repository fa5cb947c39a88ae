#pragma once
#include "game/ui/menu/ui_menu.h"

class SaveMenu;
class UIAction;
class UIMenuKeyBindings;
class UIMenuOptions;
class UIPrompt;

/// Where every run arrives, after start-up and after a return from play: start, options, exit.
/// Brings what the whole game shares into memory and clears what must not outlive a game.
class TitleScreen : public UIMenu {
public:
    static inline Ref<TitleScreen> instance;

    std::vector<Ref<UIAction>> actions;  // start, options, exit
    int index = 0;
    Ref<SaveMenu> saveMenu;
    Ref<UIMenuOptions> optionsMenu;
    Ref<UIMenuKeyBindings> keybindMenu;
    Ref<UIMenuController> optionsPanel;
    Ref<SceneObject> backButton;  // on the screen, for fingers
    Ref<UIPrompt> promptExitGame;
    bool forceMenuBack = false;
    Ref<UIButton> postTransitionButton;
    Ref<UIPrompt> currentPrompt;

    /// What must not reach into the next game.
    static void ClearRun();
    void StartGame();
    void OpenOptions();
    void ExitGame();
    void OpenPrompt_ExitGame();
    void ClosePrompt_ExitGame(bool yes);
    void ForceMenuBack() { forceMenuBack = true; }
    void forceIndex(int i);
    static void controllerDebugLogging();

    void gainFocus() override;
    void FinishedTransition() override;
    void onUpEvent() override { move(-1); }
    void onDownEvent() override { move(1); }
    void onClickEvent() override;
    void GotClicked(UIButton& clicked) override;
    void GotPointedAt(UIButton& entry) override;
    void UpdateCursor() override;
    void Close(const std::string& id, bool yes) override;

    void onCreate() override;
    void onEnable() override;
    void onDisable() override;
    void onStart() override;
    void onStep() override;

private:
    void move(int direction);
    void highlight(int i);
    int positionOf(const UIButton* entry) const;
};
