#pragma once
#include "game/core/button_target.h"
#include "game/core/key_type.h"

class Animator;
class BaseKey;
class ButtonPromptArea;
class IronLock;
class NPCCharacter;
class NPCSpeechBubble;

/// A padlocked door. It keeps one of the player's keys of its kind, and is gone for good; who has
/// none hears that it is locked. Its real key, its padlock and its speech bubble are below it.
class Lock_Collectable : public ButtonTarget {
public:
    // Set by the scene.
    KeyType keyType = KeyType::None;
    Ref<IronLock> visualLock;       // the padlock; may be none
    Ref<SceneObject> openTemplate;  // the effect of the door that gives way; may be none
    bool canBeTriggered = true;
    bool forceSpeechBubbleReset = true;  // it opens from nothing, also while it is open

    std::vector<std::string> dialogueLines;
    int lineIndex = 0;
    bool activeForInput = false;  // it speaks

    void Trigger() override;
    bool CanUnlock() const;
    bool IsFinished() const { return lineIndex >= int(dialogueLines.size()); }
    void SetCanTrigger(bool can) { canBeTriggered = can; }
    static std::string GetCurrentTextId() { return "key_door_locked"; }

    void onStart() override;
    void onStep() override;

protected:
    virtual bool isKeyDown() const;
    virtual void progressInteraction();
    virtual void endSpeech();

private:
    void open();
    void speak();
    void disappear();

    Ref<BaseKey> actualKey;
    Ref<NPCSpeechBubble> speechBubble;
    bool buttonDown = false;  // one press does one thing
};

/// Two leaves that swing open for who has found the rusty key. The key on its object remembers it.
class BelltowerDoor : public ButtonTarget {
public:
    // Set by the scene.
    float openAngle = 90;
    Ref<SceneObject> leftDoor, rightDoor;
    float maxOpeningTime = 1;   // seconds
    float preOpenWaitTime = 0;  // seconds before that
    Curve openCurve;
    Ref<NPCCharacter> lockedText;
    Ref<ButtonPromptArea> prompt;

    float openTween = 0;
    bool open = false;

    void Trigger() override;
    /// At once.
    void forceOpen();

    void onStart() override;
    void onFrame() override;

private:
    void swing(float time);
    void place() const;
    Ref<BaseKey> key;
    bool reading = false;  // the locked text speaks
};

/// A large lever that the player leans against. Some time later it unlocks the key on its object.
class FrogLever : public ButtonTarget {
public:
    // Set by the scene.
    Ref<SceneObject> playerAnchor;  // where he stands and pushes
    float unlockTime = 1;           // seconds

    void Trigger() override;

    void Anim_StartMove();  // called by its clip

    void onStart() override;
    void onEnable() override;
    void onFrame() override;

private:
    void standPushed();
    void holdPlayer() const;
    Ref<BaseKey> key;
    Ref<Animator> anim;
    float unlocking = 0;  // seconds left
};
