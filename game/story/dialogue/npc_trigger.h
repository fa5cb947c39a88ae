#pragma once
#include "engine/engine.h"

class NPCCharacter;

/// Lets somebody speak as soon as the player walks into the trigger.
class NPCTrigger : public Component {
public:
    Ref<NPCCharacter> target;
    bool retrigger = false;  // each time
    float delay = 0;         // seconds; who is spoken to first doesn't wait
    int count = 0;

    bool IsTriggered() const { return count > 0; }

    void onTriggerEnter(Collider& other) override;
    void onStep() override;

private:
    void speak() const;
    float timer = 0;
};

/// Goes on with its character's lines by itself.
class NPCAutoTalk : public Component {
public:
    float holdTime = 1;                             // seconds for which each line stays
    std::vector<float> holdTimeSpecific;            // the first lines' own
    bool fromEndOfText = false;                     // counted from the line's last letter
    std::vector<Ref<SceneObject>> activateObjects;  // switched on once all is said

    void onStart() override;
    void onFrame() override;

private:
    bool mayGoOn() const;
    void activate();
    Ref<NPCCharacter> npcCharacter;
    std::size_t index = 0;
    float timer = 0;
    bool didFinish = false;
};
