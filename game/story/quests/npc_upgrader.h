#pragma once
#include "game/core/button_target.h"

class AILookAtIK;
class Animator;
class NPCCharacter;
class UIObject;

/// Somebody who sells: after his words the shop opens. He puts his pen down meanwhile.
class NPC_Upgrader : public ButtonTarget {
public:
    // Set by the scene.
    Ref<NPCCharacter> introSpeech;  // names this object as its watcher
    Ref<UIObject> menu;             // the shop
    Ref<SceneObject> menuParent;    // switched on and off with it; may be none
    Ref<Animator> bankerAnimator;   // hears "pause" and "write"

    bool active = false;
    bool speechDone = false;

    void Trigger() override;
    void SpeechStarted();
    void SpeechComplete();

    void onStart() override;
    void onStep() override;

private:
    Ref<AILookAtIK> lookIk;
};
