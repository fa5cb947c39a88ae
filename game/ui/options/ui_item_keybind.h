#pragma once
#include "engine/input/binding.h"
#include "game/ui/menu/ui_button.h"

class UIMenu_KeybindSubMenu;

/// One binding in the list, or with `toggleOption` the switch that swaps the pad's sticks.
class UIItemKeybind : public UIButton {
public:
    std::string bindId;   // of the button, see Buttons
    int bindingType = 0;  // 0 none, 1 pad control, 2 key, 3 mouse button
    Ref<UIMenu_KeybindSubMenu> parent;
    Binding actualBind;
    Ref<Text> text;          // the binding
    Ref<Text> pressKeyText;  // in its place while the menu waits for a press
    bool listening = false;
    bool useIcons = false;  // the pad's pictures instead of names
    Colour aloneColor = Colour::white, sharedColor = Colour::white;  // of the binding
    Ref<SceneObject> toggleOption;  // the mark that shows while the sticks are swapped

    void StartRebinding();
    void Refresh();
    void updateText();
    /// Another action of the list has the binding, too.
    bool IsShared() const;
    void Clicked() override;
    void PointedAt() override;

    void onStart() override;
    void onStep() override;

private:
    void swapSticks();
    void showText(bool waiting);
};
