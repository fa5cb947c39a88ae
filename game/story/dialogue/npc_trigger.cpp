#include "game/story/dialogue/npc_trigger.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(NPCTrigger, Component, FIELDS(target, retrigger, count))
COMPONENT(NPCAutoTalk, Component,
          FIELDS(holdTime, holdTimeSpecific, fromEndOfText, activateObjects))

void NPCTrigger::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player") return;
    if ((count == 0 || retrigger) && target) target->Trigger();
    ++count;
}

void NPCAutoTalk::onStart() { need(*this, npcCharacter); }

bool NPCAutoTalk::mayGoOn() const {
    return npcCharacter->triggered &&
           (!fromEndOfText || npcCharacter->IsCurrentSpeechBubbleFinished());
}

void NPCAutoTalk::onFrame() {
    if (npcCharacter->IsCompleted()) return activate();
    if (!mayGoOn()) return;
    timer += Clock::frameTime();
    if (timer < (index < holdTimeSpecific.size() ? holdTimeSpecific[index] : holdTime)) return;
    npcCharacter->NextLine();
    ++index;
    timer = 0;
}

void NPCAutoTalk::activate() {
    if (std::exchange(didFinish, true)) return;
    for (SceneObject& one : living(activateObjects)) one.setOn(true);
}
