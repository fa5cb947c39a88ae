#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"
#include "game/core/text_id.h"

class ButtonPrompt;
class ButtonTarget;
class LocTextMesh;
class Text;

/// The trigger volume from which the player works a target. It shows the button prompt while he
/// stands inside, asks for what he must have, confirms his press and triggers the target. Once the
/// target has reset itself, the prompt can come back.
class ButtonPromptArea : public Component {
public:
    static inline Ref<Component> cutscene;  // plays now: no press counts until its end

    // --- Set by the scene.
    Ref<SceneObject> buttonPromptTemplate;  // none: the area does nothing
    Ref<SceneObject> buttonPos;             // the place that the prompt follows
    TextId prompt;
    Ref<ButtonTarget> target;
    Curve outTween;          // the prompt's size while the press is confirmed
    float animTime = 0.3f;   // seconds of that
    bool lockInput = false;  // the target takes the player's input, and gives it back
    bool onlyOnce = false;
    bool canBeTriggeredInInit = true;  // a target that is triggered at the start counts as worked
    float maxResetTime = 0.5f;         // seconds from the target's reset to the next prompt

    // What the player must have. Only the first of the two counts is asked for.
    int seedRequirement = 0;  // he keeps them
    int soulRequirement = 0;  // he pays them
    SaveKey requiredKey;
    SaveKey unlocksKey;  // set when the target is triggered

    // The name of the place to which the target leads is the first Text below this object. It fades
    // in while the player is inside; `uiText` writes it over everything else, too.
    SaveKey requiredKeyToShowPlaceName;
    Ref<Text> uiText;

    // --- State
    Ref<ButtonPrompt> button;
    bool triggered = false;  // the press has counted; lasts until the target has reset itself
    float timer = 0;       // of the confirmation: 0 to 1; below 0: seconds until the area is ready
    float resetTimer = 0;  // seconds until the area is ready again
    bool inRange = false;
    bool hidden = false;  // for good
    bool keyUnlocked = false;

    /// The one that a press works where the player stands.
    static const ButtonPromptArea* Nearest();
    /// The prompt also names what it is about: "Put on / off: Fire".
    void SetSubject(const std::string& textId);
    /// The prompt never comes back.
    void HideTrigger();
    bool IsTriggered() const { return triggered; }
    void TurnOnFromPlant() {}

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onEnable() override;
    void onDisable() override;
    void onDestroy() override;
    void onTriggerEnter(Collider& other) override;
    void onTriggerStay(Collider& other) override;
    void onTriggerExit(Collider& other) override;

private:
    void setUp();
    void init();
    bool hasRequiredKey() const;
    void welcomePlayer();
    void setInRange(bool isInside);
    void showPrompt();
    bool payRequirement() const;
    void setTriggered();
    void confirm(float time);
    void scaleContents(float size) const;
    bool hasLostPlayer() const;
    void forgetPress();
    void triggerTarget();
    void waitForTarget(float time);
    void findPlaceName();
    void copyPlaceNameToScreen();
    void fadePlaceName(float time);
    void hidePlaceName();

    static inline std::vector<Ref<ButtonPromptArea>> areasAroundPlayer;
    bool initialised = false;
    std::string subject;
    Ref<Text> placeNameText;
    Colour placeNameTextColor = Colour::white.withAlpha(0);
    Ref<LocTextMesh> uiLocText;
    Ref<SceneObject> deleteCanvasRef;  // the canvas of `uiText`
};
