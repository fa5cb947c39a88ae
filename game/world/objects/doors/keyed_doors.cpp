/*
 * Three things the player works with a button, each of which ends by unlocking a key that other
 * objects can watch. The collectable lock uses up a key and removes itself, or else takes over the
 * input and pages through a text. The belltower door looks for its key in the save, then swings
 * open over several frames. The lever holds the player in place until its countdown ends. Whoever
 * pauses the player's input here has to release it with the matching call and the same owner.
 */
#include "game/world/objects/doors/keyed_doors.h"

#include "engine/animation/animator.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/screen_shake.h"
#include "game/places/button_prompt_area.h"
#include "game/rooms/game_room.h"
#include "game/story/dialogue/npc_character.h"
#include "game/story/dialogue/npc_speech_bubble.h"
#include "game/world/objects/doors/iron_gate.h"
#include "game/world/signals/collectable_key.h"

COMPONENT(Lock_Collectable, ButtonTarget,
          FIELDS(keyType, visualLock, openTemplate, canBeTriggered, forceSpeechBubbleReset,
                 activeForInput) CALLS(SetCanTrigger))
COMPONENT(BelltowerDoor, ButtonTarget,
          FIELDS(openAngle, leftDoor, rightDoor, maxOpeningTime, preOpenWaitTime, openCurve,
                 lockedText, prompt, open) CALLS(forceOpen))
COMPONENT(FrogLever, ButtonTarget, FIELDS(playerAnchor, unlockTime) CALLS(Anim_StartMove))

// --- Lock_Collectable

void Lock_Collectable::onStart() {
    need(*this, actualKey);
    speechBubble = object().getInChildren<NPCSpeechBubble>(true);
    if (actualKey->IsUnlocked()) disappear();
}

bool Lock_Collectable::CanUnlock() const { return CollectableKey::CanUnlock(keyType); }

void Lock_Collectable::Trigger() {
    if (!canBeTriggered) return;
    if (CollectableKey::UseKey(keyType))
        open();
    else
        speak();
}

void Lock_Collectable::open() {
    actualKey->Unlock();
    if (visualLock) {
        // The padlock has to leave this object first: disappear destroys the door, and what is
        // still below it would go too before the padlock could fall and dissolve.
        visualLock->object().setParent(GameRoom::GetCurrentContents());
        visualLock->PopLock();
    }
    spawn(openTemplate, object().position(), object().rotation());
    disappear();
}

/// Others still watch its key.
void Lock_Collectable::disappear() {
    // Has to come before destroy for the same reason as with the padlock.
    actualKey->object().setParent(nullptr);
    object().destroy();
}

void Lock_Collectable::speak() {
    ButtonTarget::Trigger();
    // The button that started the talk may still be held. Counting it as down already keeps onStep
    // from taking it for the first press to go on.
    activeForInput = buttonDown = true;
    const std::string id = GetCurrentTextId();
    const std::vector<std::string>* lines = DialogueManager::GetLines(id);
    // An id without lines and one with an empty list end up in the same branch below.
    dialogueLines = lines ? *lines : std::vector<std::string>();
    lineIndex = 0;
    // Comes before the check for an empty text, as endSpeech releases the input in either case.
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput(*this);
    if (dialogueLines.empty()) {
        logInfo("DIALOGUE MISSING: ", id);
        return endSpeech();  // or the player would wait for a press that shows nothing
    }
    if (speechBubble) {
        speechBubble->Open(forceSpeechBubbleReset);
        speechBubble->ShowText(dialogueLines.front());
    }
    SoundEngine::Event("DialogueAppear", &object());
}

void Lock_Collectable::onStep() {
    if (!activeForInput) return;
    // Only the step in which a key goes down counts as a press, so holding it doesn't race through
    // the lines.
    const bool isPressed = isKeyDown() && !buttonDown;
    buttonDown = isKeyDown();
    if (speechBubble)
        speechBubble->ShowNext(speechBubble->FullyOpen() && speechBubble->IsFinished());
    if (isPressed) progressInteraction();
}

/// He can't strike meanwhile: a click goes on, too.
bool Lock_Collectable::isKeyDown() const {
    return Buttons::HeldAnyKey() || Buttons::Held("MouseSlash");
}

void Lock_Collectable::progressInteraction() {
    logInfo("progressInteraction()");
    // A press during a running text only completes it; the next one turns the page. With two lines
    // and an impatient player that makes four presses: complete, next, complete, close.
    if (speechBubble && !speechBubble->IsFinished()) return speechBubble->SkipTextAhead();
    ++lineIndex;
    if (IsFinished()) return endSpeech();
    if (speechBubble) speechBubble->ShowText(dialogueLines[std::size_t(lineIndex)]);
}

void Lock_Collectable::endSpeech() {
    if (speechBubble) speechBubble->Close();
    activeForInput = false;
    Reset();
    SoundEngine::Event("DialogueClose", &object());
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput(*this);
}

// --- BelltowerDoor

void BelltowerDoor::onStart() {
    need(*this, key, leftDoor);
    if (key->IsUnlocked()) forceOpen();
}

// With openTween already at 1, onFrame has nothing left to swing, so a door opened earlier stands
// open with no wait and no shake.
void BelltowerDoor::forceOpen() {
    preOpenWaitTime = 0;
    openTween = 1;
    open = true;
    if (prompt) prompt->object().setOn(false);
    place();
}

void BelltowerDoor::Trigger() {
    ButtonTarget::Trigger();
    // The rusty key is looked up by its id in the save. The key on this object is another one: it
    // records that the door was opened, and onStart reads it.
    if (GameSave::GetSaveData()->IsKeyUnlocked("drop_trinket_rusty_key")) {
        SoundEngine::Event("BelltowerGateOpen", &object());
        open = true;
        key->Unlock();
    } else if (lockedText) {
        reading = true;
        lockedText->Trigger();
    } else {
        Reset();
    }
}

void BelltowerDoor::onFrame() {
    if (open && openTween < 1) swing(Clock::frameTime());
    // A text that disappears while it is read counts as finished, so the door doesn't wait for it
    // for good.
    if (!reading || (lockedText && !lockedText->IsFinished())) return;
    reading = false;
    Reset();
}

void BelltowerDoor::swing(float time) {
    if (preOpenWaitTime > 0) return void(countDown(preOpenWaitTime, time));
    // Capped at exactly 1, which ends the swing and lets the shake below happen once. With
    // maxOpeningTime 2, a frame of 0.1 seconds adds 0.05.
    openTween = std::min(openTween + time / maxOpeningTime, 1.0f);
    place();
    if (openTween < 1) return;
    ScreenShake::Shake(4, 8, 0);
    if (prompt) prompt->object().setOn(false);
}

void BelltowerDoor::place() const {
    // The leaves turn by the same angle in opposite directions.
    const float angle = openCurve(openTween) * openAngle;
    leftDoor->setLocalRotation(turnAbout(axis::up, -angle));
    if (rightDoor) rightDoor->setLocalRotation(turnAbout(axis::up, angle));
}

// --- FrogLever

void FrogLever::onStart() {
    need(*this, key, anim, playerAnchor);
    if (!key->IsUnlocked()) return;
    standPushed();
    if (auto* prompt = object().getInChildren<ButtonPromptArea>()) {
        logInfo("Remove Button area");
        prompt->object().destroy();
    }
}

void FrogLever::onEnable() {
    // The key is unset until onStart has run, and this may be called before that.
    if (key && key->IsUnlocked()) standPushed();
}

void FrogLever::standPushed() {
    anim->play("Opened");
    triggered = true;
}

void FrogLever::Trigger() {
    ButtonTarget::Trigger();
    anim->setTrigger("pushlever");
    if (PlayerGlobal* player = PlayerGlobal::instance.get()) {
        player->PlayAnimTrigger("pushlever");
        player->PauseInput_Cutscene(*this);
    }
    holdPlayer();
    // Has to be above zero: onFrame does its work only while this runs, and both the key and the
    // player's input wait for its end.
    unlocking = unlockTime;
    SoundEngine::Event("FrogLeverInteract", &object());
}

void FrogLever::holdPlayer() const {
    if (!PlayerGlobal::instance) return;
    PlayerGlobal::instance->object().setPosition(playerAnchor->position());
    PlayerGlobal::instance->SetRotation(playerAnchor->rotation());
}

void FrogLever::onFrame() {
    if (unlocking <= 0) return;
    // Repeated each frame, so that he stays at the lever while it moves.
    holdPlayer();
    if (!countDown(unlocking, Clock::frameTime())) return;
    key->Unlock();
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(*this);
}

void FrogLever::Anim_StartMove() { SoundEngine::Event("FrogLeverPush", &object()); }
