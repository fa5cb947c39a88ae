#pragma once
#include "engine/audio/sound_name.h"
#include "game/ui/menu/ui_object.h"

class TitleScreen;
class UITab;
class UITransition_Mover;

/// Pages that tabs and the two shoulder buttons switch between.
class UIMenuController : public UIObject {
public:
    std::vector<Ref<UIObject>> menus;
    std::vector<Ref<UITab>> tabs;  // in the order of their pages; there may be fewer
    int menuIndex = 0;
    SoundName menuChangePageSound{"MenuChangePage"};
    Ref<TitleScreen> titleScreenMenu;  // only where the title's options are
    Ref<UIObject> consoleOptionsMenu;  // the one page that the title has for options
    Ref<SceneObject> tabsObject;
    Ref<UITransition_Mover> uiTransMover;

    void SetTab(UITab& tab);
    void ClickedTab(UITab&) {}
    /// Back to the first page, without a sound.
    void ResetTabs();
    virtual void selectMenu(int index);
    virtual void UpdateVisuals() {}

    void gainFocus() override;
    void onMenuLeftEvent() override { turnPage(-1, "MENU LEFT"); }
    void onMenuRightEvent() override { turnPage(1, "MENU RIGHT"); }

    void onStart() override;
    void onDisable() override;

private:
    void turnPage(int direction, const char* line);
    void arrangeForTitle();
};
