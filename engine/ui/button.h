#pragma once
#include "engine/core/event.h"
#include "engine/scene/call_list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

/// A clickable element, for mouse and touch, and for the keyboard and pad navigation of menus.
class Button : public PointerTarget {
public:
    bool works = true;
    CallList click;          // set in scene data
    Event<> clicked;         // for code
    PointerEvent lastPress;  // what clicked it, and where
    CallList pointAt;        // the pointer has come over it

    // Tinted with the colour of the button's state.
    Ref<CanvasElement> face;
    Colour normal = Colour::white, lit{1, 1, 1}, held{0.8f, 0.8f, 0.8f}, dead{1, 1, 1, 0.4f};
    float tintTime = 0.08f;  // seconds, also while time stands still

    /// Clicks it from code. Does nothing while it is disabled.
    void Click();
    /// Highlights it like the pointer does, for keyboard and pad navigation.
    void setChosen(bool chosen) { isChosen = chosen; }

    bool isLit() const { return works && (isChosen || pointersOver > 0); }
    bool isHeld() const { return works && pointersDown > 0; }

    void onEnable() override;
    void onDisable() override;
    void onFrame() override;
    void onPointerEnter(const PointerEvent&) override;
    void onPointerLeave(const PointerEvent&) override;
    void onPointerDown(const PointerEvent&) override;
    void onPointerUp(const PointerEvent&, bool inside) override;

private:
    Colour wantedColour() const;
    static inline int awake = 0;  // of all
    int pointersOver = 0, pointersDown = 0;
    bool isChosen = false;
};
