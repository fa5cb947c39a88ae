/*
 * Starts a character's talk when the player enters a trigger, and moves a talk on by time.
 * NPCTrigger speaks at once or after its delay, and counts the entries. NPCAutoTalk gathers time
 * while mayGoOn allows it, then asks for the next line and starts again from zero.
 */
#include "game/story/dialogue/npc_trigger.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(NPCTrigger, Component, FIELDS(target, retrigger, delay, count))
COMPONENT(NPCAutoTalk, Component,
          FIELDS(holdTime, holdTimeSpecific, fromEndOfText, activateObjects))

void NPCTrigger::onTriggerEnter(Collider& other) {
    if (other.object().tag != "Player") return;
    if (count == 0 || retrigger) delay > 0 ? void(timer = delay) : speak();
    ++count;
}

void NPCTrigger::onStep() {
    if (countDown(timer, Clock::stepTime)) speak();
}

void NPCTrigger::speak() const {
    if (target && !target->activeForInput) target->Trigger();
}

void NPCAutoTalk::onStart() { need(*this, npcCharacter); }

bool NPCAutoTalk::mayGoOn() const {
    return npcCharacter->triggered && !npcCharacter->IsHushed() &&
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
