#include "game/ui/menu/ui_object.h"

#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/ui_menu_controller.h"
#include "game/ui/menu/ui_transition.h"
#include "game/ui/title/title_screen.h"

COMPONENT(UIObject, Component,
          FIELDS(itemInfoTextArea, itemNameTextArea, hasControl) CALLS(Left, Right))

namespace {
bool tapped(const char* action) { return Buttons::TappedExcludeMouse(action); }
/// On the title there is nothing to pause: Start chooses, too.
bool startTapped() { return TitleScreen::instance && tapped("Pause") && !tapped("Esc"); }
constexpr float stickThreshold = 0.8f;
bool isStickHeld(Vec2 stick) {
    return std::abs(stick.x) > stickThreshold || std::abs(stick.y) > stickThreshold;
}
}  // namespace

bool UIObject::confirmTapped() {
    // The player may have given "Action" the control that leads back: then it only does that.
    const bool isAction = tapped("Action") && !tapped("MenuBack");
    return tapped("MenuOk") || isAction || tapped("Enter") || startTapped();
}

UITransition* UIObject::transition() const { return object().get<UITransition>(); }

void UIObject::onStart() {
    if (!itemInfoTextArea) return;
    for (UIObject* element : object().getAllInChildren<UIObject>()) {
        element->itemInfoTextArea = itemInfoTextArea;
        element->itemNameTextArea = itemNameTextArea;
    }
}

void UIObject::onEnable() {
    if (UITransition* opening = transition()) opening->Open();
}

// --- Focus

void UIObject::GainFocus(bool changeActiveState) {
    gainFocus();
    if (!changeActiveState) return;
    if (UITransition* opening = transition())
        opening->Open();
    else
        object().setOn(true);
}

void UIObject::LoseFocus(bool changeActiveState) {
    logInfo("Lose focus", object().name);
    loseFocus();
    if (!changeActiveState) return;
    if (UITransition* closing = transition())
        closing->Close(this);
    else
        object().setOn(false);
}

void UIObject::gainFocus() {
    logInfo("!!!!!!!!!!!!!!!!!!!!!!!! Menu: ", object().name, " gained focus");
    hasControl = true;
    // Neither the press that opened it nor a stick that still walks does something in it, too.
    buttonDown = confirmTapped() || isStickHeld(Buttons::Axis(false));
}

void UIObject::loseFocus() {
    logInfo("LOSE FOCUS: ", object().name);
    hasControl = false;
}

void UIObject::Init(UIMenuController* owner) {
    if (std::exchange(initialised, true)) return;
    control = owner;
}

// --- Keys and pads

void UIObject::onFrame() {
    if (Clock::timeScale() <= 0) onStep();
}

void UIObject::onStep() {
    if (!hasControl) return;
    if (Buttons::WasListeningForBind()) {  // the press that became a binding does nothing else
        buttonDown = true;
        return;
    }
    const Vec2 stick = Buttons::Axis(false);

    // Turning pages and going back work while a stick is held.
    if (tapped("MenuLeft")) {
        logInfo("Menu left");
        return onMenuLeftEvent();
    }
    if (tapped("MenuRight")) return onMenuRightEvent();

    const auto once = [this](void (UIObject::*event)(), const char* line) {
        if (std::exchange(buttonDown, true)) return;
        (this->*event)();
        if (line) logInfo(line);
    };
    if (confirmTapped()) return once(&UIObject::onClickEvent, nullptr);
    if (tapped("MenuBack")) return onBackEvent();
    if (stick.y > stickThreshold || tapped("M_Up")) return once(&UIObject::onUpEvent, "UP");
    if (stick.y < -stickThreshold || tapped("M_Down")) return once(&UIObject::onDownEvent, "DOWN");
    if (stick.x < -stickThreshold || tapped("M_Left")) return once(&UIObject::onLeftEvent, "LEFT");
    if (stick.x > stickThreshold || tapped("M_Right"))
        return once(&UIObject::onRightEvent, "RIGHT");
    buttonDown = false;
}
