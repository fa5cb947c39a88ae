#pragma once
#include "engine/audio/sound_name.h"
#include "game/ui/menu/ui_object.h"

class NPCCharacter;
class UIMenu;
class UISelectionCursor;

/// A question with the answers yes and no. The answer goes to whoever asked, who closes the prompt.
class UIPrompt : public UIObject {
public:
    static inline Event<UIPrompt&, bool> answered;  // yes or no

    Ref<UIButton> buttonYes, buttonNo;
    Ref<UIMenu> master;            // hears Close(id, yes)
    Ref<NPCCharacter> npcMaster;   // who talks and has asked
    Ref<SceneObject> basicMaster;  // gets "PromptClicked_Yes" or "PromptClicked_No"
    std::string id;
    Ref<UISelectionCursor> cursor;
    bool yes = false;
    bool isPromptAwake = false;
    float intro = 0;  // pops in from 1 to 0; deaf until then
    bool forceStartNo = false;
    SoundName confirmSound{"PromptConfirmationConfirm"};
    float closeTween = 0;
    float promptCloseTime = 1;
    float promptCloseDelayTime = 0;
    float closeDelay = 0;
    bool willGoInactive = true;

    /// Starts on No, now and whenever it opens.
    void ForceSelectNo() { forceStartNo = true; }
    /// Gone at once.
    void ForceClosed();
    virtual void wake();

    void gainFocus() override;
    void LoseFocus(bool changeActiveState) override;
    void onLeftEvent() override { select(true); }
    void onRightEvent() override { select(false); }
    void onClickEvent() override;
    void GotClicked(UIButton& button) override;
    void GotPointedAt(UIButton& button) override;

    void onEnable() override;
    void onDisable() override;
    void onFrame() override;
    void onStep() override;

private:
    void select(bool answer);
    void tellAnswer();
    void updateClose(float time);
};

/// Answers No by itself when nobody does.
class UIPromptTimed : public UIPrompt {
public:
    float timer = 0;  // seconds

    void Revert();
    void wake() override;
    void onEnable() override;
    void onFrame() override;
};
