/*
 * Chooses between three states at the start: empty when the save says the key was taken, open when
 * the lock's conditions are met, otherwise closed with the key's prompt disabled. A later
 * unlocking plays the animation and enables the prompt, and a load check looks again whether the
 * key is gone.
 */
#include "game/world/objects/key_shrine.h"

#include "engine/animation/animator.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/places/button_prompt_area.h"
#include "game/world/signals/collectable_key.h"

COMPONENT(KeyShrine, BaseLock)

void KeyShrine::onStart() {
    need(*this, anim);
    theKey = object().getInChildren<ButtonPromptArea>(true);
    keyObj = object().getInChildren<CollectableKey>(true);
    anim->keepStateWhenOff = true;
    if (isEmpty()) standEmpty();
    const bool isOpen = shouldUnlock();
    if (isOpen) anim->play("Unlocked");
    offerKey(isOpen);
}

// A key object without an id never counts as taken, since the save has nothing to look up.
bool KeyShrine::isEmpty() const {
    return keyObj && !keyObj->keyId.empty() &&
           GameSave::GetSaveData()->IsKeyUnlocked(keyObj->keyId);
}

void KeyShrine::standEmpty() {
    anim->play("Unlocked");
    Unlock(true);
    setEnabled(false);
}

void KeyShrine::offerKey(bool on) const {
    if (theKey) theKey->setEnabled(on);
}

void KeyShrine::doLoadCheck() {
    BaseLock::doLoadCheck();
    if (isEmpty()) standEmpty();
}

void KeyShrine::doUnlock() {
    logInfo("Keyshrine dounlock");
    anim->setTrigger("unlock");
    offerKey(true);
    SoundEngine::Event("KeyShrineUnlock", &object());
}
