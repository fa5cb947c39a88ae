#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"
#include "game/core/text_id.h"

class Animator;
class CameraFocusObject;
class Cutscene;
class CutsceneAchievement;
class NPCSpeechBubble;
class UIPrompt;
class VirtualCamera;

/// Somebody who talks. What he says depends on what the player has done; it is shown line by line in
/// the speech bubble below him, and the player reads on with any button. Meanwhile the player stands
/// still and the camera looks at the speaker. A speech may end in a question.
class NPCCharacter : public ButtonTarget {
public:
    struct SpeechKey {
        TextId id;
        SaveKey requiredKey;               // none: it always applies
        SaveKey unlocks;                   // set when it is over; may be none
        std::vector<TextId> responseList;  // with any of them it ends in a question
        // Who speaks after each answer; yes comes first. While he has nothing to say yet, the answer
        // isn't listed.
        std::vector<Ref<NPCCharacter>> nextScript;
    };

    // --- Set by the scene
    std::vector<SpeechKey> speech_id;  // the last one that applies is spoken
    bool loop = false;                 // after the last one he begins anew
    float speechDelay = 0;             // seconds before his first words
    float autoWaitTime = 0;            // above 0: the talk goes on once by itself
    bool pauseInput = true;
    bool mute = false;
    bool canBeTriggered = true;
    bool forceSpeechBubbleReset = true;  // it opens from nothing, also while it is open
    Ref<Cutscene> cutscene;              // goes on after his words
    Ref<SceneObject> watcher;            // is sent "SpeechStarted" and "SpeechComplete"
    Ref<UIPrompt> responsePrompt;        // takes yes or no; none: all answers are listed
    Ref<Animator> body;                  // its "talk" is on while he speaks; may be none
    // What is looked at meanwhile. All of them may be none.
    Ref<VirtualCamera> vCam;
    Ref<SceneObject> dofFocus;
    float dofFocalLength = 75;
    Curve camFocusCurve;  // the strength of the focus beside him
    float camFocusMoveTime = 1.5f;

    // --- State
    int currentSpeechIndex = 0;
    int lineIndex = 0;
    bool activeForInput = false;  // he talks
    bool haltInteraction = false;
    float triggerDelay = 0;  // above 0: he is about to speak

    void Trigger() override;
    bool IsCompleted() const override { return triggeredAtLeastOnce && IsFinished(); }
    /// He has said all, or nothing yet.
    bool IsFinished() const { return lineIndex >= int(dialogueLines.size()); }
    bool IsCurrentSpeechBubbleFinished() const;
    /// He only calls out, and waits while somebody else talks with the player.
    bool IsHushed() const;

    /// The rest of the line, else the next one.
    void NextLine() { progressInteraction(); }
    void ClearAutoInteract();
    virtual void endSpeech();
    void Close(UIPrompt& prompt, bool yes);
    void SetCanTrigger(bool can) { canBeTriggered = can; }
    void DelayedTrigger(float seconds) { triggerDelay = seconds; }
    /// Chooses what he says now.
    virtual std::string GetCurrentTextId();

    void onStart() override;
    void onStep() override;
    void onDisable() override;

protected:
    virtual bool isKeyDown() const;
    virtual void progressInteraction();
    virtual void unfocusCamera();
    virtual void resumeCutscene();

private:
    int dueSpeech() const;  // -1: none
    const SpeechKey* currentSpeech() const;
    bool asks() const;
    void focusCamera();
    void focusDof();
    void unfocusDof() const;
    void say(int line);
    void sound(const char* name);
    void setTalking(bool on);
    void begin();
    void finish();
    void forgetSpeeches();
    void advance(float time);
    void readKeys();
    void askResponse();
    std::vector<TextId> answersNow();
    void listenResponse();
    void answer(std::size_t which);
    void moveCamFocus(float time);

    Ref<NPCSpeechBubble> speechBubble;
    Ref<CameraFocusObject> camFocus;
    Ref<CutsceneAchievement> achievement;
    std::vector<std::string> dialogueLines;
    bool triggeredAtLeastOnce = false;
    bool buttonDown = false;           // one press does one thing
    bool listen = false;               // for the answer to his question
    bool didAsk = false;               // and has heard it
    std::vector<std::size_t> offered;  // places of the listed answers
    Ref<NPCCharacter> nextSpeaker;     // whom it has called; none: nobody
    float camFocusTween = 0;
    float autoTimer = 0, askDelay = 0, closeTimer = 0;  // seconds
};

/// A cutscene begins after his words, seen from where he was seen.
class NPCCharacterToCutscene : public NPCCharacter {
public:
    void onStep() override;

protected:
    void unfocusCamera() override { keepsCamera = true; }
    void resumeCutscene() override;

private:
    bool keepsCamera = false;
};
