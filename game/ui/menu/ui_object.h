#pragma once
#include "engine/engine.h"

class Text;
class UIButton;
class UIMenuController;
class UITransition;

/// The base of every page, entry, tab and prompt of the menus. It reacts to keys and pads only
/// while it has control. There is no central menu manager: who opens an element calls GainFocus on
/// it, and the element itself knows where the way back leads.
///
/// Menus work while game time stands still: then the frame hook runs the step.
class UIObject : public Component {
public:
    static inline Colour highlightColor{1, 1, 1, 1};
    static inline Colour nonHighlightColor{0.65f, 0.65f, 0.65f, 1};

    Ref<UIMenuController> control;
    Ref<Text> itemInfoTextArea;  // describes the entry under the cursor
    Ref<Text> itemNameTextArea;
    bool hasControl = false;
    bool initialised = false;
    bool buttonDown = false;  // a held stick moves once
    bool bDown = false;

    /// With `changeActiveState` the element also appears or goes, by its transition if it has one.
    void GainFocus(bool changeActiveState);
    virtual void LoseFocus(bool changeActiveState);
    bool HasControl() const { return hasControl; }
    UIMenuController* GetController() const { return control.get(); }
    bool IsButtonDown() const { return bDown; }
    void SetButtonDown(bool down) { bDown = down; }

    virtual float GetWidth() const { return 10; }  // for the cursor
    virtual void gainFocus();
    virtual void loseFocus();
    virtual void FinishedTransition() {}
    virtual void Init(UIMenuController* owner);

    virtual void onUpEvent() {}
    virtual void onDownEvent() {}
    virtual void onLeftEvent() {}
    virtual void onRightEvent() {}
    virtual void onMenuLeftEvent() {}
    virtual void onMenuRightEvent() {}
    virtual void onClickEvent() {}
    virtual void onBackEvent() {}
    virtual void GotClicked(UIButton&) {}          // an entry was confirmed or touched
    virtual void GotPointedAt(UIButton&) {}        // the pointer has come over an entry
    virtual void ClearLockSelection(UIButton*) {}  // of every entry but this one
    virtual void Right() { onRightEvent(); }
    virtual void Left() { onLeftEvent(); }
    virtual void Action() {}

    void onStart() override;
    void onEnable() override;
    void onFrame() override;
    void onStep() override;

protected:
    static bool confirmTapped();
    UITransition* transition() const;
};
