#pragma once
#include "game/ui/menu/ui_object.h"

class ContextSensitiveMenu;
class UISelectionCursor;

/// The base of every menu page.
class UIMenu : public UIObject {
public:
    Ref<ContextSensitiveMenu> contextData;  // the bar with the page's help text
    bool showUI3D = false;                  // things in front of the page while it is open
    Ref<UISelectionCursor> cursor;
    int currentLanguage = 0;
    std::string lastContextIdUsed;
    bool button = false;  // a held back press acts once

    virtual void UpdateCursor() {}
    virtual void populateContextData(const std::string& id);
    /// A prompt that belongs to this page was answered.
    virtual void Close(const std::string& /*id*/, bool /*yes*/) {}
    /// Whether the back button on the screen was pressed since this was last asked.
    static bool takeTouchedBack();

    void onCreate() override;
    void onEnable() override;
    void onDisable() override;
    void onStart() override;
    void onStep() override;

protected:
    /// Whether the way back has just been pressed: on keys, a pad or the screen.
    bool pressedBack();
    void gainFocus() override;

private:
    void checkLanguage();
};
