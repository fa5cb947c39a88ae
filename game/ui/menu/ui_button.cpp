/*
 * The entries of a menu, from the plain button to options, actions and tabs. UIButton handles the
 * highlighter, its sound and the colour of the text. UIOption passes clicks and pointing on to the
 * page or prompt that owns it, and UIAction sends that page a message. UITab asks its controller
 * to change the page and grows while it is highlighted.
 */
#include "game/ui/menu/ui_button.h"

#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/ui_flash.h"
#include "game/ui/menu/ui_menu.h"
#include "game/ui/menu/ui_menu_controller.h"
#include "game/ui/menu/ui_prompt.h"
#include "game/ui/options/ui_menu_options.h"

COMPONENT(UIButton, UIObject,
          FIELDS(highlighter, canClickAction, highlightSound, playSound, ignoreHighlight,
                 useBoxWidth) CALLS(Clicked, PointedAt))
COMPONENT(UIOption, UIButton, FIELDS(master, masterBasic, masterPrompt, overrideWidth))
COMPONENT(UIAction, UIOption, FIELDS(actionId))
COMPONENT(UITab, UIButton, FIELDS(menu, highLightColor, lowLightColor))

// --- UIButton

void UIButton::onCreate() {
    // Calls the override of the derived class, so a tab starts in its low colour.
    DeHighlight();
    DisengageLock();
}

void UIButton::onEnable() {  // instead of UIObject's: it doesn't slide in
    canFlash = true;
}

void UIButton::onStart() {
    UIObject::onStart();
    need(*this, highlighter);
    buttonText = object().getInChildren<Text>();
}

float UIButton::GetWidth() const {
    // Measures the text, unless the box is asked for or there is no text.
    const SceneObject& measured = useBoxWidth || !buttonText ? object() : buttonText->object();
    const Rectangle* rectangle = measured.get<Rectangle>();
    return rectangle ? rectangle->width() : UIObject::GetWidth();
}

void UIButton::Highlight() {
    // Tested before the highlighter goes on, so highlighting an entry again makes no sound.
    if (!highlighter->isOn() && playSound) SoundEngine::Event(highlightSound, &object());
    highlighter->setOn(true);
    logInfo("highlight: ", object().name);
    colourText(highlightColor);
}

void UIButton::DeHighlight() {
    highlighter->setOn(false);
    logInfo("de-highlight: ", object().name);
    colourText(nonHighlightColor);
}

void UIButton::colourText(Colour colour) {
    // onCreate gets here by way of DeHighlight before onStart has looked up the text.
    if (!buttonText) buttonText = object().getInChildren<Text>();
    if (buttonText && !ignoreHighlight) buttonText->colour = colour;
}

// --- UIOption, UIAction

float UIOption::GetWidth() const {
    return overrideWidth > 0 ? overrideWidth : UIButton::GetWidth();
}

void UIOption::Clicked() {
    if (master)
        master->GotClicked(*this);
    else if (masterBasic)
        masterBasic->GotClicked(*this);
    else
        logInfo("No master: ", object().name);
    // The prompt is told in addition to a master, whereas PointedAt tells just one of them, the
    // prompt first.
    if (masterPrompt) masterPrompt->GotClicked(*this);
    // Holds back only the flash; the click has been passed on by now.
    if (!canFlash) return;
    if (UIFlash* flash = object().getInChildren<UIFlash>()) flash->doFlash();
}

void UIOption::PointedAt() {
    if (masterPrompt)
        masterPrompt->GotPointedAt(*this);
    else if (masterBasic)
        masterBasic->GotPointedAt(*this);
    else if (master)
        master->GotPointedAt(*this);
}

void UIAction::Action() {
    if (master) master->object().send(actionId);
}

// --- UITab

void UITab::onFrame() {
    constexpr float growTime = 0.1f, shrinkTime = 0.15f, restingScale = 0.75f, closeToAll = 0.995f;
    UIButton::onFrame();
    const float time = Clock::unscaledFrameTime();
    if (highlighter && highlighter->isOnInScene())
        selectScale = selectScale > closeToAll ? 1 : blend(selectScale, 1.0f, time / growTime);
    else
        selectScale = std::max(selectScale - time / shrinkTime, 0.0f);
    // Runs from 0.75 at rest to full size: a selectScale of 0.5 gives 0.875.
    object().setLocalScale(Vec3(restingScale + (1 - restingScale) * selectScale));
}

void UITab::colourImage(Colour colour) {
    if (!img) img = object().get<Image>();
    if (img) img->colour = colour;
}

void UITab::Highlight() {
    UIButton::Highlight();
    colourImage(highLightColor);
}

void UITab::DeHighlight() {
    UIButton::DeHighlight();
    colourImage(lowLightColor);
}

void UITab::Clicked() {
    // While a new binding is awaited, a click must not change the page.
    if (Buttons::IsListeningForBind()) return;
    if (!menu) menu = object().getInParents<UIMenuController>();
    if (menu) menu->SetTab(*this);
    // Comes after SetTab, and also where no controller was found.
    Highlight();
}
