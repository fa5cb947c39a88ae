/*
 * Fills the button bar's text and redraws it when the player changes device. UpdateText keeps the
 * tagged string, and updateText turns it into what is shown, with the matching font and glyphs.
 * onFrame compares the device noted at the last drawing with the present one; a difference only
 * clears done, so the new pictures come on the next frame.
 */
#include "game/ui/menu/context_sensitive_menu.h"

#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/controller_icons.h"

COMPONENT(ContextSensitiveMenu, Component)

void ContextSensitiveMenu::onStart() { text = object().getInChildren<Text>(); }

void ContextSensitiveMenu::onFrame() {
    if (!done && !contentString.empty()) updateText();
    if (done && (deviceType != Buttons::GetDeviceType() || !classStayedTheSame())) done = false;
}

bool ContextSensitiveMenu::classStayedTheSame() const {
    return Buttons::SameDevice(deviceClass, Buttons::GetDeviceClass());
}

void ContextSensitiveMenu::UpdateText(std::string content) {
    contentString = std::move(content);
    updateText();
}

void ContextSensitiveMenu::updateText() {
    // Leaving here doesn't touch done, so a string that came before Buttons was ready is tried
    // again by onFrame.
    if (!text || !Buttons::IsInitialised() || contentString.empty()) return;
    const int language = int(DialogueManager::GetCurrentLanguage());
    if (language != currentLanguage) text->font = DialogueManager::GetCurrentFont();
    currentLanguage = language;
    deviceClass = Buttons::GetDeviceClass();
    deviceType = Buttons::GetDeviceType();
    done = true;
    text->glyphs = ControllerIcons::GetSpriteAsset();
    // Fingers tap the entries themselves: no button on the screen does what the text says.
    const bool namesButtons = contentString.find("BUTTON:") != std::string::npos;
    text->text = namesButtons && ControllerIcons::IsTouch()
                     ? ""
                     : ControllerIcons::ParseString(contentString);
    text->height = Text::Height::middle;
}
