/*
 * Keeps somebody trapped until his keys are unlocked: the unlocking swaps his words and triggers
 * "getup", and if he is enabled with the keys already unlocked, he is switched off.
 */
#include "game/story/quests/clever_grunt.h"

#include "engine/animation/animator.h"

COMPONENT(CleverGrunt, BaseLock, FIELDS(textTrapped, textFree))

void CleverGrunt::onEnable() {
    if (KeysAreUnlocked()) object().setOn(false);
}

void CleverGrunt::forceOpen() { object().setOn(false); }

void CleverGrunt::doUnlock() {
    if (textTrapped) textTrapped->setOn(false);
    if (textFree) textFree->setOn(true);
    if (Animator* anim = object().get<Animator>()) anim->setTrigger("getup");
}
