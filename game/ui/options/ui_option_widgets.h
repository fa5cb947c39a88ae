#pragma once
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "game/core/dialogue_manager.h"
#include "game/core/touch_control_config.h"
#include "game/ui/menu/ui_button.h"

// The entries of the options page.

/// A setting that is on or off.
class UIToggle : public UIOption {
public:
    std::string id;            // of the setting, see GameConfig
    Ref<SceneObject> toggle;   // the mark that shows while it is on
    float actionCooldown = 0;  // seconds; a nervous finger switches only once

    void Action() override;

    void onStart() override;
    void onFrame() override;

protected:
    virtual bool stored() const;

private:
    void show(bool on);
};

/// Whether the on-screen stick comes to the finger: kept with the touch layout.
class UIToggleDynamicJoystick : public UIToggle {
public:
    UIToggleDynamicJoystick() { id = "dynamicjoystick"; }

protected:
    bool stored() const override;
};

/// A row of blocks, as many lit as the setting's value: "music", "sfx", "shake", "rumble".
class UIVolumeSlider : public UIOption {
public:
    Ref<SceneObject> blockContainer;
    Ref<Button> bar;  // over the blocks
    Colour offColor{1, 1, 1, 0.2f}, onColor{1, 1, 1, 1};
    std::vector<Ref<Image>> blocks;
    std::string id;
    int value = 0;
    float maxIntVal = 5;
    bool retry = false;  // the sound isn't ready yet

    void SetAmount(int amount, bool write);
    /// For fingers: one more, and after the last none.
    void CircularIncrease();
    /// The mouse sets the block that it clicks; left of them all is none.
    void BarClicked();
    void onLeftEvent() override { change(value - 1); }
    void onRightEvent() override { change(value + 1); }

    void onStart() override;
    void onFrame() override;

private:
    void change(int wanted);
    void doSetAmounts();
};

/// Left and right choose, confirming tries the resolution out; the menu's prompt asks whether it
/// shall stay. The text of `itemInfoTextArea` shows the chosen one.
class UIResolutionSelect : public UIOption {
public:
    std::vector<screen::Resolution> resolutions;
    int index = 0;
    int prevIndex = 0;

    /// Chooses the one that is in force.
    void findPresent();
    void onLeftEvent() override { step(-1); }
    void onRightEvent() override { step(1); }
    void Action() override;

    void onEnable() override;
    void onStart() override;
    void onFrame() override;

private:
    void step(int direction);
    void updateText();
    screen::Resolution present;
};

class UILanguageSelect : public UIOption {
public:
    using Language = DialogueManager::Language;
    std::vector<Language> languages;
    Language currLang = Language::English;
    int index = 0;
    bool didLoad = false;

    void onLeftEvent() override { step(-1); }
    void onRightEvent() override { step(1); }
    void OnTouch() { onRightEvent(); }

    void onEnable() override;
    void onStart() override;
    void onFrame() override;

private:
    void loadLanguage(bool apply);
    void updateText();
    void step(int direction);
};

/// How much the machine is given to draw.
class GraphicsOptionsSelect : public UIOption {
public:
    using GraphicsMode = TouchControlConfig::GraphicsMode;
    static constexpr GraphicsMode graphicsModes[] = {GraphicsMode::BALANCED,
                                                     GraphicsMode::PERFORMANCE};
    static inline std::vector<Ref<SceneObject>> optionObjects;  // the labels, in the same order

    Ref<SceneObject> graphicsModeOptionPrefab;  // a label; its text id gets the mode's name
    Ref<SceneObject> contentParent;
    GraphicsMode currentMode = GraphicsMode::BALANCED;

    void onLeftEvent() override { step(-1); }
    void onRightEvent() override { step(1); }
    void OnTouch() { onRightEvent(); }

    void onStart() override;
    void onFrame() override;

private:
    void loadMode();
    void step(int direction);
};
