/*
 * Shows one binding of an action and lets the player replace it; with a toggleOption it is the
 * switch that swaps the sticks instead. StartRebinding hands the wait for a key to Buttons and
 * shows the prompt text. onStep watches for the end of that wait and then asks the parent to
 * refresh.
 */
#include "game/ui/options/ui_item_keybind.h"

#include "engine/data/preferences.h"
#include "engine/ui/text.h"
#include "game/core/dialogue_manager.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/controller_icons.h"
#include "game/ui/options/ui_menu_key_bindings.h"

COMPONENT(UIItemKeybind, UIButton,
          FIELDS(bindId, bindingType, parent, text, pressKeyText, listening, useIcons, toggleOption,
                 aloneColor, sharedColor))

namespace {
constexpr const char* swapSetting = "SwapSticks";
}

void UIItemKeybind::onStart() {
    UIButton::onStart();
    need(*this, parent, pressKeyText, text);
    Refresh();
}

void UIItemKeybind::Refresh() {
    listening = false;
    updateText();
    if (toggleOption) toggleOption->setOn(preferences::getInt(swapSetting) == 1);
}

void UIItemKeybind::updateText() {
    if (bindingType == 0 || toggleOption) return;
    actualBind = Buttons::GetKey(bindId, bindingType);
    if (text && !actualBind) {
        // An action with no binding shows a dash, whether or not icons are used.
        text->text = "-";
    } else if (text && useIcons) {
        text->glyphs = ControllerIcons::GetPadSprites();
        text->text = ControllerIcons::getSpriteFromButtonName(actualBind.name());
    } else if (text) {
        if (const Font font = DialogueManager::GetCurrentFont(); font) text->font = font;
        text->text = ControllerIcons::LocalName(actualBind.name());
    }
    // Has to follow the new actualBind, because IsShared looks at it; an entry without a binding
    // counts as not shared.
    if (text) text->colour = IsShared() ? sharedColor : aloneColor;
    showText(false);
}

bool UIItemKeybind::IsShared() const { return actualBind && parent && parent->IsShared(*this); }

void UIItemKeybind::showText(bool waiting) {
    pressKeyText->object().setOn(waiting);
    text->object().setOn(!waiting);
}

void UIItemKeybind::Clicked() { parent->GotClicked(*this); }

void UIItemKeybind::PointedAt() { parent->GotPointedAt(*this); }

// --- A new binding

void UIItemKeybind::StartRebinding() {
    if (toggleOption) return swapSticks();
    // While one entry waits for a key, a second one can't start, so the key goes to the entry that
    // asked first.
    if (!Buttons::instance || Buttons::IsListeningForBind()) return;
    listening = true;
    logInfo("ATTEMPT REBIND");
    Buttons::instance->ListenForRebind(bindId, actualBind, bindingType);
    showText(true);
    parent->SetContext(parent->ctxtBindActive);
}

void UIItemKeybind::onStep() {
    UIButton::onStep();
    // Buttons listens for all entries together; the entry's own flag tells which one started it.
    if (!listening || Buttons::IsListeningForBind()) return;
    listening = false;
    // The parent is asked, not just this entry, since a new key can change whether other entries
    // share theirs.
    parent->Refresh();
}

void UIItemKeybind::swapSticks() {
    // The new state is the opposite of what the switch shows; Refresh keeps that in line with the
    // stored setting, where 1 means swapped.
    const bool swapped = !toggleOption->isOn();
    toggleOption->setOn(swapped);
    SoundEngine::Event(swapped ? "MenuConfirm" : "SubMenuClose", &object());
    preferences::set(swapSetting, int(swapped));
    if (Buttons::instance) Buttons::instance->SwapSticks(swapped, true);
}
