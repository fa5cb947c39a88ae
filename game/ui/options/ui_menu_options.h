#pragma once
#include <unordered_map>

#include "engine/render/screen.h"
#include "game/ui/menu/ui_menu.h"

class UIPrompt;
class UIPromptTimed;

/// The player's settings, on the title screen and in the pause menu: a main page and up to three
/// more, each with a grid of entries. Every change is felt and stored at once.
class UIMenuOptions : public UIMenu {
public:
    // For each page: what shows it, its entries, the help text of each, and the highlighted one.
    Ref<SceneObject> mainOptionsSubMenu, graphicsSubMenu, accessSubMenu, controllerSubMenu;
    std::vector<Ref<UIButton>> grid, gridGraphics, gridAccess, gridController;
    std::vector<std::string> ctxt, ctxtGraphics, ctxtAccess, ctxtController;
    int index = 0, indexGraphics = 0, indexAccess = 0, indexControl = 0;
    int oldIndex = -1, oldIndexGraphics = -1, oldIndexAccess = -1, oldIndexControl = -1;
    Ref<SceneObject> currentSubWindow;
    int columnCount = 1;  // how far up and down go

    std::unordered_map<std::string, bool> toggleStates;
    bool canMove = true;  // no prompt is open
    bool didInit = false;
    bool closingMenuTitle = false;
    bool returnToTitleFlag = false;  // as soon as the picture has faded out

    Ref<UIPrompt> promptExitToMenu, promptExitGame;
    Ref<UIPromptTimed> promptResolution;
    Ref<UIPrompt> currentPrompt;
    int oldResX = 0, oldResY = 0, oldRefresh = 0;  // to go back to when the prompt says No
    screen::Resolution oldWindow;

    // --- Settings that are on or off
    void Toggle(const std::string& id);
    bool GetToggleState(const std::string& id);

    // --- What entries call by name
    void ExitSession();
    void ExitGame();
    void GraphicsOptions();
    void AccessOptions();
    void ControllerOptions();
    void RearrangeTouch();

    // --- Resolution
    void SetResolution(int x, int y, int xOld, int yOld, int newRefreshRate, int prevRefreshRate);
    void doSetResolution(int x, int y, int refresh);
    void SetFullscreen(bool);

    // --- Prompts
    void OpenPrompt_ExitToMenu() { openPrompt(promptExitToMenu.get()); }
    void OpenPrompt_ExitGame() { openPrompt(promptExitGame.get()); }
    void OpenPrompt_Resolution();
    void ClosePrompt_ExitToMenu(bool yes);
    void ClosePrompt_ExitGame(bool yes);
    void ClosePrompt_Resolution(bool yes);
    /// Answers No to whatever is open, and it is gone at once.
    void leaveMenuClosePrompts();
    void Close(const std::string& id, bool yes) override;

    /// Whether another page was open.
    bool backToMainOptions();
    void updateIndex();
    void init();

    void onUpEvent() override { move(-columnCount); }
    void onDownEvent() override { move(columnCount); }
    void onLeftEvent() override;
    void onRightEvent() override;
    void onClickEvent() override;
    void GotClicked(UIButton& clicked) override;
    void GotPointedAt(UIButton& entry) override;
    void UpdateCursor() override;

    void onEnable() override;
    void onDisable() override;
    void onStart() override;
    void onStep() override;
    /// A resolution that was only tried out doesn't wait at the next start.
    void onQuit() override { leaveMenuClosePrompts(); }

private:
    struct Page {
        std::vector<Ref<UIButton>>& grid;
        std::vector<std::string>& ctxt;
        int& index;
        int& oldIndex;
        UIButton* entry() const;
    };
    Page mainPage() { return {grid, ctxt, index, oldIndex}; }
    Page page();  // the one that is shown
    void openSubPage(const Ref<SceneObject>& subPage, const char* line);
    void leaveOut(std::string_view action);
    void move(int distance);
    void select(const UIButton& entry);
    void openPrompt(UIPrompt* prompt);
    /// False when it isn't the one that is open.
    bool closePrompt(UIPrompt* prompt);
    void backPressed();
};
