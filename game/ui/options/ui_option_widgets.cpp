/*
 * Entries of the settings menu, each of which shows one stored value and lets the player change
 * it. Toggles and the resolution go through master, which applies the change; the slider, the
 * language and the graphics mode apply and store theirs directly. Resolution, language and
 * graphics mode can also change elsewhere, so their onFrame compares what they last read with the
 * present value and loads again if it differs. The three of them step through their choices with
 * turned().
 */
#include "game/ui/options/ui_option_widgets.h"

#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/core/game_config.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/ui/hud/loc_text_mesh.h"
#include "game/ui/options/ui_menu_options.h"

COMPONENT(UIToggle, UIOption, FIELDS(id, toggle))
COMPONENT(UIToggleDynamicJoystick, UIToggle)
COMPONENT(UIVolumeSlider, UIOption,
          FIELDS(blockContainer, bar, offColor, onColor, id, value)
              CALLS(CircularIncrease, BarClicked))
COMPONENT(UIResolutionSelect, UIOption, FIELDS(index))
COMPONENT(UILanguageSelect, UIOption, FIELDS(languages) CALLS(OnTouch))
COMPONENT(GraphicsOptionsSelect, UIOption,
          FIELDS(graphicsModeOptionPrefab, contentParent, currentMode) CALLS(OnTouch))

namespace {

/// One further, round and round; 0 when there is nothing to choose from.
int turned(int index, int direction, std::size_t size) {
    const int count = int(size);
    // Adding count keeps the remainder from going negative: with 4 choices, one back from 0 is (0
    // - 1 + 4) % 4 = 3, and one on from 3 is 0. The direction mustn't be below -count.
    return count > 0 ? (index + direction + count) % count : 0;
}

}  // namespace

// --- UIToggle

void UIToggle::onStart() {
    UIOption::onStart();
    const bool on = stored();
    logInfo(on ? "Toggle init (ON): " : "Toggle init (OFF): ", id);
    show(on);
    // Toggle can only flip a state, not set it, so it is called just when the menu's state differs
    // from the stored one.
    if (master && master->GetToggleState(id) != on) master->Toggle(id);
}

void UIToggle::onFrame() {
    UIOption::onFrame();
    // Counted in unscaled time, because the menu is also used while the game stands still.
    if (actionCooldown > 0) actionCooldown -= Clock::unscaledFrameTime();
}

bool UIToggle::stored() const { return GameConfig::GetBool(id); }
bool UIToggleDynamicJoystick::stored() const { return TouchControlConfig::GetDynamicJoystick(); }

void UIToggle::show(bool on) {
    if (toggle) toggle->setOn(on);
}

void UIToggle::Action() {
    constexpr float cooldown = 0.25f;
    if (actionCooldown > 0 || !master) return;
    logInfo("Toggle: ", id, " master: ", master->object().name);
    actionCooldown = cooldown;
    master->Toggle(id);
    // The new state is read back from the menu, so that the mark, the stored value and the sound
    // agree with it.
    const bool on = master->GetToggleState(id);
    logInfo("TOGGLE: ", id, on ? " ON" : " OFF");
    show(on);
    GameConfig::SetBool(id, on);
    SoundEngine::Event(on ? "MenuSelect" : "MenuSelectNotPossible", &object());
}

// --- UIVolumeSlider

void UIVolumeSlider::onStart() {
    constexpr float blocksByDefault = 5;
    UIOption::onStart();
    if (blockContainer)
        for (Image* block : blockContainer->getAllInChildren<Image>()) blocks.push_back(block);
    // The number of blocks is the highest value. Without blocks a default stands in, so that
    // doSetAmounts doesn't divide by zero.
    maxIntVal = blocks.empty() ? blocksByDefault : float(blocks.size());
    // A stored value above the number of blocks is cut down to it. It isn't written back, since
    // the player hasn't changed anything.
    SetAmount(std::min(GameConfig::GetInt(id), int(blocks.size())), false);
}

void UIVolumeSlider::onFrame() {
    UIOption::onFrame();
    // Tries again each frame until the audio engine is ready.
    if (retry) doSetAmounts();
}

void UIVolumeSlider::SetAmount(int amount, bool write) {
    logInfo("SET VOLUME: ", amount, " id: ", id);
    value = amount;
    for (int i = 0; i < int(blocks.size()); ++i)
        blocks[std::size_t(i)]->colour = i < value ? onColor : offColor;
    if (write) GameConfig::SetInt(id, value);
    doSetAmounts();
}

void UIVolumeSlider::doSetAmounts() {
    // Logged on the first try only, not on each frame of the wait.
    if (!retry) logInfo("DO SET VOLUME: ", value, " id: ", id);
    // The wait holds up shake and rumble as well, although they don't depend on sound.
    retry = !SoundEngine::IsAudioEngineInitialised();
    if (retry) return;
    // With 5 blocks a value of 3 gives 0.6, and a full bar gives 1.
    const float share = float(value) / maxIntVal;
    if (id == "music") SoundEngine::SetFloat("SettingsMusicVolume", share);
    if (id == "sfx") SoundEngine::SetFloat("SettingsSfxVolume", share);
    if (id == "shake") ScreenShake::SetMasterShake(share);
    if (id == "rumble" && RumbleShake::instance) RumbleShake::instance->SetRumbleMultiplier(share);
}

void UIVolumeSlider::change(int wanted) {
    if (wanted < 0 || wanted > int(blocks.size())) return;
    SoundEngine::Event("MenuNavigation", &object());
    SetAmount(wanted, true);
}

void UIVolumeSlider::CircularIncrease() {
    logInfo("[BRQX] Circular increase");
    // A full bar goes back to 0, so that one action is enough to reach every value.
    change(value < int(blocks.size()) ? value + 1 : 0);
}

void UIVolumeSlider::BarClicked() {
    // A finger goes one step further wherever it lands; other presses set the value by their place
    // on the bar.
    if (!bar || bar->lastPress.isTouch) return CircularIncrease();
    const auto isReached = [&](const Ref<Image>& block) {
        const SceneObject& object = block->object();
        // A block counts when its left edge isn't to the right of the press. With edges at 100,
        // 120 and 140, a press at 125 gives 2, and one at 90 gives 0.
        return object.pointToWorld(Vec3(Rectangle::areaOf(object).min, 0)).x <=
               bar->lastPress.position.x;
    };
    change(int(std::count_if(blocks.begin(), blocks.end(), isReached)));
}

// --- UIResolutionSelect

namespace {
screen::Resolution stored() {
    return {GameConfig::GetScreenWidth(), GameConfig::GetScreenHeight(),
            GameConfig::GetScreenRefreshRate()};
}
}  // namespace

void UIResolutionSelect::onStart() {
    UIOption::onStart();
    findPresent();
}

void UIResolutionSelect::onEnable() {
    UIOption::onEnable();
    findPresent();
}

void UIResolutionSelect::onFrame() {
    UIOption::onFrame();
    if (present != stored()) findPresent();  // the graphics mode has changed it
}

void UIResolutionSelect::findPresent() {
    present = stored();
    resolutions = screen::resolutions();
    int found = -1;
    for (int i = 0; i < int(resolutions.size()); ++i) {
        const screen::Resolution& one = resolutions[std::size_t(i)];
        const bool sameSize = one.width == present.width && one.height == present.height;
        // The same size may be listed with several refresh rates. The first one is taken and then
        // replaced until one matches exactly: looking for 60 among 50, 60 and 75, it moves from 50
        // to 60 and stays there. Without an exact match the last of that size remains.
        if (sameSize && (found < 0 || resolutions[std::size_t(found)] != present)) found = i;
    }
    if (found < 0) {  // a window can have any size
        found = int(resolutions.size());
        resolutions.push_back(present);
    }
    prevIndex = index = found;
    for (int i = 0; i < int(resolutions.size()); ++i) {
        const screen::Resolution& one = resolutions[std::size_t(i)];
        logInfo("Res list: ", one.width, "x", one.height, " Selected?: ", i == index);
    }
    updateText();
}

void UIResolutionSelect::updateText() {
    if (!itemInfoTextArea || index >= int(resolutions.size())) return;
    const screen::Resolution& chosen = resolutions[std::size_t(index)];
    itemInfoTextArea->text =
        text::join(chosen.width, " x ", chosen.height, ", ", chosen.refreshRate);
}

void UIResolutionSelect::step(int direction) {
    // Only the text changes while stepping; the screen follows in Action.
    index = turned(index, direction, resolutions.size());
    updateText();
    SoundEngine::Event("MenuNavigation", &object());
}

void UIResolutionSelect::Action() {
    if (!master || index >= int(resolutions.size())) return;
    const screen::Resolution &wanted = resolutions[std::size_t(index)],
                             &before = resolutions[std::size_t(prevIndex)];
    logInfo("Set Resolution: ", wanted.width, " x ", wanted.height);
    master->SetResolution(wanted.width, wanted.height, before.width, before.height,
                          wanted.refreshRate, before.refreshRate);
    master->OpenPrompt_Resolution();
    // Moves on only after the old resolution has been handed over as the way back. If the prompt
    // is answered with No, findPresent sets both indices again.
    prevIndex = index;
}

// --- UILanguageSelect

void UILanguageSelect::onStart() {
    UIOption::onStart();
    loadLanguage(true);
}

void UILanguageSelect::onEnable() {
    UIOption::onEnable();
    loadLanguage(false);
}

void UILanguageSelect::onFrame() {
    UIOption::onFrame();
    if (DialogueManager::GetCurrentLanguage() == currLang) return;
    // The language was changed elsewhere, so loadLanguage has to run once more.
    didLoad = false;
    loadLanguage(false);
}

void UILanguageSelect::loadLanguage(bool apply) {
    // Whichever of onStart and onEnable comes first does the work. Only the call from onStart also
    // sets the language.
    if (std::exchange(didLoad, true)) return;
    currLang = DialogueManager::GetCurrentLanguage();
    const auto found = std::find(languages.begin(), languages.end(), currLang);
    // A language that isn't in the list leaves the index where it was.
    if (found != languages.end()) index = int(found - languages.begin());
    if (apply) updateText();
}

void UILanguageSelect::updateText() {
    if (index < int(languages.size()))
        DialogueManager::SetLanguage(languages[std::size_t(index)], true);
    // Read back from the manager, so that onFrame doesn't take this change for one from elsewhere.
    currLang = DialogueManager::GetCurrentLanguage();
}

void UILanguageSelect::step(int direction) {
    index = turned(index, direction, languages.size());
    updateText();
    // Set here and not in updateText, which also runs at the start without the player choosing.
    GameConfig::gameConfig.languageChoiceMade = true;
    GameConfig::Save();
    SoundEngine::Event("MenuNavigation", &object());
}

// --- GraphicsOptionsSelect

void GraphicsOptionsSelect::onStart() {
    UIOption::onStart();
    optionObjects.clear();
    // The labels are made in the order of graphicsModes, and loadMode and step use the mode's
    // number as an index, so that list has to follow the numbers of the enum.
    for (const GraphicsMode mode : graphicsModes) {
        const Ref<SceneObject> label = spawn(graphicsModeOptionPrefab, contentParent.get());
        if (!label) return;
        label->name = enumName(mode);
        if (LocTextMesh* text = label->getInChildren<LocTextMesh>(true)) {
            text->locId = "ui_graphics_";
            // The text id is the mode's name in small letters: a mode named High would get
            // ui_graphics_high.
            for (const char letter : label->name) text->locId += char(std::tolower(letter));
        }
        optionObjects.push_back(label);
    }
    loadMode();
}

void GraphicsOptionsSelect::onFrame() {
    UIOption::onFrame();
    if (currentMode != TouchControlConfig::touchConfig.graphicsMode) loadMode();
}

void GraphicsOptionsSelect::loadMode() {
    currentMode = TouchControlConfig::touchConfig.graphicsMode;
    // Shows the label of the present mode and hides the others.
    for (std::size_t i = 0; i < optionObjects.size(); ++i)
        if (optionObjects[i]) optionObjects[i]->setOn(i == std::size_t(currentMode));
}

void GraphicsOptionsSelect::step(int direction) {
    const int wanted = turned(int(currentMode), direction, std::size(graphicsModes));
    SoundEngine::Event("MenuNavigation", &object());
    TouchControlConfig::SetGraphicsMode(graphicsModes[wanted]);
    TouchControlConfig::SaveBinary();
    // Reads the mode back from the configuration, which also keeps onFrame from loading it again.
    loadMode();
}
