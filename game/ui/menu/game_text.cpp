/*
 * Shows a tagged text with the button pictures of the present device. onStart settles which tagged
 * string to use, and UpdateText parses it and notes the device. After that, onFrame only watches
 * for another device; when it sees one it clears done, and the next frame draws again.
 */
#include "game/ui/menu/game_text.h"

#include "engine/ui/text.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/controller_icons.h"

COMPONENT(GameText, Component, FIELDS(textId))

void GameText::onStart() {
    text = object().getInChildren<Text>();
    if (!text) return;
    if (textId.empty()) textId.assign(text->text);  // its tags are needed for the next device, too
    UpdateText(textId);
}

void GameText::onFrame() {
    if (done)
        waitForChange();
    else
        UpdateText(textId);
}

void GameText::UpdateText(const std::string& s) {
    // done stays false until Buttons is ready, so onFrame keeps trying.
    if (!text || !Buttons::IsInitialised()) return;
    done = true;
    deviceType = Buttons::GetDeviceType();
    deviceClass = Buttons::GetDeviceClass();
    text->glyphs = ControllerIcons::GetSpriteAsset();
    text->text = ControllerIcons::ParseString(s);
}

void GameText::Refresh() {
    if (!textId.empty()) UpdateText(textId);
}

void GameText::waitForChange() {
    if (deviceType != Buttons::GetDeviceType() || !classStayedTheSame()) done = false;
}

bool GameText::classStayedTheSame() const {
    return Buttons::SameDevice(deviceClass, Buttons::GetDeviceClass());
}
