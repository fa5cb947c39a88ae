/*
 * Leads a sale from the first words to the closed shop and makes it ready again. Trigger starts
 * the speech, whose beginning and end arrive in SpeechStarted and SpeechComplete. The end opens
 * the menu, and onStep then waits until the menu is off.
 */
#include "game/story/quests/npc_upgrader.h"

#include "engine/animation/animator.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/story/dialogue/npc_character.h"
#include "game/ui/menu/ui_object.h"

COMPONENT(NPC_Upgrader, ButtonTarget,
          FIELDS(introSpeech, menu, menuParent, bankerAnimator)
              CALLS(SpeechStarted, SpeechComplete))

void NPC_Upgrader::onStart() {
    need(*this, bankerAnimator, menu);
    lookIk = bankerAnimator->object().get<AILookAtIK>();
}

void NPC_Upgrader::Trigger() {
    ButtonTarget::Trigger();
    if (introSpeech) introSpeech->Trigger();
}

void NPC_Upgrader::SpeechStarted() {
    speechDone = false;
    active = true;
    if (lookIk) lookIk->alwaysLookAtPlayer = true;
    bankerAnimator->setTrigger("pause");
}

void NPC_Upgrader::SpeechComplete() {
    speechDone = true;
    if (menuParent) menuParent->setOn(true);
    menu->GainFocus(true);
}

void NPC_Upgrader::onStep() {
    // The menu is off during the speech as well, so without speechDone the sale would end before
    // the shop had opened.
    if (!active || !speechDone || (menu && menu->object().isOnInScene())) return;
    active = false;
    if (menuParent) menuParent->setOn(false);
    if (lookIk) lookIk->alwaysLookAtPlayer = false;
    bankerAnimator->setTrigger("write");
    Reset();
}
