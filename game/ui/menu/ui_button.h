#pragma once
#include "engine/audio/sound_name.h"
#include "game/ui/menu/ui_object.h"

class Image;
class UIMenu;
class UIMenuOptions;
class UIPrompt;

/// An entry that can be chosen.
class UIButton : public UIObject {
public:
    Ref<SceneObject> highlighter;  // shown while the entry is highlighted
    bool canClickAction = true;
    SoundName highlightSound{"MenuNavigation"};
    Ref<Text> buttonText;
    bool canFlash = true;
    bool playSound = true;
    bool ignoreHighlight = false;  // the colour of the text stays
    bool useBoxWidth = false;

    void SetCanFlash(bool value) { canFlash = value; }
    float GetWidth() const override;
    virtual void Highlight();
    virtual void DeHighlight();
    virtual void DisengageLock() {}
    virtual void Clicked() {}
    virtual void PointedAt() {}

    void onCreate() override;
    void onEnable() override;
    void onStart() override;

private:
    void colourText(Colour colour);
};

/// An entry that tells its page, or the prompt it answers, when it was clicked.
class UIOption : public UIButton {
public:
    Ref<UIMenuOptions> master;
    Ref<UIMenu> masterBasic;
    Ref<UIPrompt> masterPrompt;
    float overrideWidth = 0;

    float GetWidth() const override;
    void Clicked() override;
    void PointedAt() override;
};

/// An entry that sends its page a message.
class UIAction : public UIOption {
public:
    std::string actionId;
    void Action() override;
};

/// The tab of one page of a UIMenuController.
class UITab : public UIButton {
public:
    Ref<UIMenuController> menu;  // by default the one that it is part of
    Ref<Image> img;
    Colour highLightColor{1, 1, 1, 1};
    Colour lowLightColor{0.7f, 0.7f, 0.7f, 0.5f};
    float selectScale = 0;

    void Highlight() override;
    void DeHighlight() override;
    void Clicked() override;

    void onFrame() override;

private:
    void colourImage(Colour colour);
};
