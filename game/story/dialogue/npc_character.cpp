/*
 * Runs a talk from its trigger to its end. begin picks the speech, loads its lines and may pause
 * the player; onStep then goes from line to line by key or timer and may put a question after the
 * last one. The answer arrives by a prompt's event or by polling a static value, and both ways
 * lead to answer, which notes the next speaker and ends the talk. finish undoes what begin has set
 * up, unlocks the speech's key and lets the cutscene go on, while onDisable cuts a talk short
 * without it.
 */
#include "game/story/dialogue/npc_character.h"

#include "engine/animation/animator.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/core/dialogue_manager.h"
#include "game/core/game_save.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/swap_control_scheme.h"
#include "game/story/cutscenes/cutscene.h"
#include "game/story/cutscenes/cutscene_achievement.h"
#include "game/story/dialogue/npc_speech_bubble.h"
#include "game/story/dialogue/player_response_bubble.h"
#include "game/ui/menu/ui_prompt.h"

RECORD(NPCCharacter::SpeechKey, FIELDS(id, requiredKey, unlocks, responseList, nextScript))
COMPONENT(NPCCharacter, ButtonTarget,
          FIELDS(speech_id, loop, speechDelay, autoWaitTime, pauseInput, mute, canBeTriggered,
                 forceSpeechBubbleReset, haltInteraction, cutscene, watcher, responsePrompt, body,
                 vCam, dofFocus, dofFocalLength, camFocusCurve, camFocusMoveTime, activeForInput,
                 lineIndex) CALLS(Trigger, NextLine, endSpeech, SetCanTrigger, DelayedTrigger))
COMPONENT(NPCCharacterToCutscene, NPCCharacter)

void NPCCharacter::onStart() {
    speechBubble = object().getInChildren<NPCSpeechBubble>(true);
    camFocus = object().get<CameraFocusObject>();
    achievement = object().get<CutsceneAchievement>();
    UIPrompt::answered.join(this, [this](UIPrompt& prompt, bool yes) {
        if (prompt.npcMaster == this) Close(prompt, yes);
    });
}

namespace {
constexpr std::size_t noAnswer = std::numeric_limits<std::size_t>::max();
}

// --- What he says

int NPCCharacter::dueSpeech() const {
    const auto save = GameSave::GetSaveData();
    // Searches from the back, so a later speech wins over an earlier one. With three speeches of
    // which 0 and 1 apply, due stands on 1, rend() - due is 2 and the result is 1; with none it is
    // 0 - 1 = -1.
    const auto due = std::find_if(
        speech_id.rbegin(), speech_id.rend(),
        [&](const SpeechKey& speech) { return save->IsKeyUnlocked(speech.requiredKey); });
    return int(speech_id.rend() - due) - 1;
}

std::string NPCCharacter::GetCurrentTextId() {
    const int due = dueSpeech();
    currentSpeechIndex = std::max(due, 0);
    return due < 0 ? "" : std::string(speech_id[std::size_t(due)].id);
}

const NPCCharacter::SpeechKey* NPCCharacter::currentSpeech() const {
    const auto index = std::size_t(currentSpeechIndex);
    return index < speech_id.size() ? &speech_id[index] : nullptr;
}

bool NPCCharacter::asks() const {
    const SpeechKey* speech = currentSpeech();
    return speech && !speech->responseList.empty();
}

bool NPCCharacter::IsCurrentSpeechBubbleFinished() const {
    return !speechBubble || speechBubble->IsFinished();
}

bool NPCCharacter::IsHushed() const {
    return !pauseInput && PlayerGlobal::instance && PlayerGlobal::instance->IsInputPausedTalk();
}

// --- A talk begins

void NPCCharacter::Trigger() {
    if (speechDelay > 0) {
        // The delay is used up by the first call: onStep calls Trigger again when triggerDelay
        // runs out, and by then speechDelay is 0, so the talk begins. canBeTriggered is asked at
        // that time, not before.
        triggerDelay = std::exchange(speechDelay, 0.0f);
        return focusCamera();
    }
    logInfo("SPEECH TRIGGER: ", canBeTriggered);
    if (canBeTriggered) begin();
}

void NPCCharacter::begin() {
    constexpr float timeToRead = 0.5f;
    didAsk = false;
    nextSpeaker = nullptr;
    askDelay = timeToRead;
    triggeredAtLeastOnce = true;
    if (achievement) achievement->Unlock();
    sound("DialogueAppear");
    focusCamera();
    ButtonTarget::Trigger();
    logInfo("Start NPC Character interaction");
    setTalking(true);
    buttonDown = true;  // the press that woke him

    const std::string id = GetCurrentTextId();
    const std::vector<std::string>* lines = DialogueManager::GetLines(id);
    dialogueLines = lines ? *lines : std::vector<std::string>();
    lineIndex = 0;
    if (pauseInput && PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Talk(*this);
    if (watcher) watcher->send("SpeechStarted");
    autoTimer = autoWaitTime;
    if (dialogueLines.empty()) {
        logInfo("DIALOGUE MISSING: ", id);
        return finish();  // or the player would wait for ever
    }
    if (speechBubble) speechBubble->Open(forceSpeechBubbleReset);
    say(0);
}

void NPCCharacter::say(int line) {
    if (speechBubble) speechBubble->ShowText(dialogueLines[std::size_t(line)]);
}

void NPCCharacter::sound(const char* name) {
    if (!mute) SoundEngine::Event(name, &object());
}

void NPCCharacter::setTalking(bool on) {
    activeForInput = on;
    if (body) body->setBool("talk", on);
}

// --- It goes on

void NPCCharacter::onStep() {
    const float time = Clock::frameTime();
    if (countDown(triggerDelay, time)) Trigger();
    countDown(askDelay, time);
    moveCamFocus(time);
    if (speechBubble) speechBubble->hushed = IsHushed();
    if (activeForInput && !IsHushed()) advance(time);
    listenResponse();
    if (countDown(closeTimer, time)) unfocusDof();
}

void NPCCharacter::advance(float time) {
    const bool isOpen = !speechBubble || speechBubble->FullyOpen();
    // While the timer runs no key is read, so buttonDown stays true from begin and no question is
    // put. Once it has run out, the keys rule the rest of the talk.
    if (autoTimer > 0) {
        if (isOpen && countDown(autoTimer, time)) progressInteraction();
    } else {
        readKeys();
    }
    if (listen && SwapControlScheme::instance)  // a finger is to reach the answers
        SwapControlScheme::instance->DisableFullScreenInteractButton();
    const bool isLastLine = lineIndex + 1 >= int(dialogueLines.size());
    const bool isRead = isOpen && IsCurrentSpeechBubbleFinished();
    // Waits until the button is let go, so the press that ended the last line isn't still held
    // when the question appears.
    if (!buttonDown && !listen && isLastLine && isRead) askResponse();
    if (speechBubble)
        speechBubble->ShowNext(isRead && autoTimer <= 0 && !listen && !haltInteraction);
}

void NPCCharacter::readKeys() {
    const bool isOpen = !speechBubble || speechBubble->FullyOpen();
    const bool isDown = isKeyDown() && !haltInteraction;
    // What is held while the bubble opens shows the whole line as soon as it is open.
    const bool isPressed = isDown && isOpen && !buttonDown;
    buttonDown = isDown && isOpen;
    if (isPressed) progressInteraction();
}

bool NPCCharacter::isKeyDown() const {
    // Where the player may go on fighting, his click is a blow and not meant for the words.
    return Buttons::HeldAnyKey() || (pauseInput && Buttons::Held("MouseSlash"));
}

void NPCCharacter::ClearAutoInteract() {
    autoTimer = 0;
    progressInteraction();
}

void NPCCharacter::progressInteraction() {
    // A missing bubble counts as finished, so the pointer is used here only when there is a
    // bubble.
    if (!IsCurrentSpeechBubbleFinished()) return speechBubble->SkipTextAhead();
    // Stops at the count of lines, which is what IsFinished looks for. With two lines the index
    // goes 0, 1, 2; at 2 endSpeech is called, which does nothing while a question is unanswered,
    // and further presses leave it at 2.
    lineIndex = std::min(lineIndex + 1, int(dialogueLines.size()));
    if (IsFinished()) return endSpeech();
    sound("DialogueAdvance");
    say(lineIndex);
}

// --- His question

void NPCCharacter::askResponse() {
    if (askDelay > 0 || didAsk || !asks()) return;
    listen = true;
    if (responsePrompt) {
        responsePrompt->npcMaster = this;
        return responsePrompt->GainFocus(true);
    }
    if (PlayerResponseBubble::Show(answersNow(), speechBubble)) return;
    logError(object().path(), ": nothing can take the answer to his question");
    answer(noAnswer);  // or the player would wait for ever
}

/// All to which somebody has something to say by now.
std::vector<TextId> NPCCharacter::answersNow() {
    const SpeechKey& speech = *currentSpeech();
    std::vector<TextId> texts;
    offered.clear();
    for (std::size_t i = 0; i < speech.responseList.size(); ++i) {
        const NPCCharacter* next =
            i < speech.nextScript.size() ? speech.nextScript[i].get() : nullptr;
        // An answer is left out only when its speaker has speeches and none of them applies.
        // Without a speaker, or with one who has no speeches at all, it stays.
        if (next && !next->speech_id.empty() && next->dueSpeech() < 0) continue;
        // The list shown can be shorter than responseList, so each entry keeps its own place
        // there. If the second of three is left out, offered is {0, 2}, and picking entry 1 gives
        // answer 2.
        offered.push_back(i);
        texts.push_back(speech.responseList[i]);
    }
    return texts;
}

void NPCCharacter::listenResponse() {
    if (listen && !responsePrompt && PlayerResponseBubble::responseValue >= 0)
        answer(offered[std::size_t(std::exchange(PlayerResponseBubble::responseValue, -1))]);
}

void NPCCharacter::Close(UIPrompt& prompt, bool yes) {
    if (listen) answer(yes ? 0 : 1);
    prompt.LoseFocus(true);
}

// The order matters: endSpeech does nothing while didAsk is false, and resumeCutscene looks at
// nextSpeaker, so both are set before the talk ends. A place beyond nextScript means that nobody
// speaks next.
void NPCCharacter::answer(std::size_t which) {
    constexpr float pause = 0.5f;
    listen = false;
    didAsk = true;
    const SpeechKey* speech = currentSpeech();
    nextSpeaker = speech && which < speech->nextScript.size() ? speech->nextScript[which]
                                                              : Ref<NPCCharacter>();
    endSpeech();
    closeTimer = 0;  // whoever speaks next looks for himself
    if (nextSpeaker)
        nextSpeaker->triggerDelay = pause;
    else
        unfocusDof();
}

// --- It is over

void NPCCharacter::endSpeech() {
    if (asks() && !didAsk) return;
    finish();
}

void NPCCharacter::finish() {
    constexpr float focusLingers = 0.5f;
    const SpeechKey* speech = currentSpeech();
    // Set before the loop check, because forgetSpeeches clears the unlocks of all speeches, this
    // one's too; the other way round it would stay set.
    if (speech && !speech->unlocks.empty())
        GameSave::GetSaveData()->SetKeyState(speech->unlocks, true);
    if (loop && currentSpeechIndex > 0 && currentSpeechIndex + 1 == int(speech_id.size()))
        forgetSpeeches();
    if (speechBubble) asks() ? speechBubble->ForceClose() : speechBubble->Close();
    sound("DialogueClose");
    unfocusCamera();
    setTalking(false);
    Reset();
    closeTimer = focusLingers;
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Talk(*this);
    resumeCutscene();
    if (watcher) watcher->send("SpeechComplete");
}

void NPCCharacter::forgetSpeeches() {
    for (const SpeechKey& speech : speech_id)
        if (!speech.unlocks.empty()) GameSave::GetSaveData()->SetKeyState(speech.unlocks, false);
}

/// Whoever speaks next lets it go on when he has finished.
void NPCCharacter::resumeCutscene() {
    if (cutscene && !nextSpeaker) cutscene->ResumeTimeline();
}

/// Somebody has sent him away, maybe in the middle of a word.
void NPCCharacter::onDisable() {
    if (std::exchange(closeTimer, 0.0f) > 0) unfocusDof();  // he has gone with his last word
    // From here on a running talk is broken off. finish isn't called, so its key isn't unlocked,
    // the cutscene isn't resumed and "SpeechComplete" isn't sent.
    if (!activeForInput) return;
    setTalking(false);
    // Cleared before the prompt loses its focus, so that Close ignores an answer that still comes.
    if (std::exchange(listen, false))
        responsePrompt ? responsePrompt->LoseFocus(true) : PlayerResponseBubble::Hide();
    lineIndex = int(dialogueLines.size());  // who waits for the end goes on
    Reset();
    if (speechBubble) speechBubble->ForceClose();
    unfocusCamera();
    unfocusDof();
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Talk(*this);
}

// --- What is looked at

void NPCCharacter::focusCamera() {
    constexpr int aboveAll = 100;
    if (vCam) vCam->priority = aboveAll;
    focusDof();
}

void NPCCharacter::unfocusCamera() {
    if (vCam) vCam->priority = 0;
}

void NPCCharacter::focusDof() {
    if (!dofFocus || !PostprocessingControl::instance) return;
    // Keeps the timer of a talk just over from taking the focus away from the new one.
    closeTimer = 0;
    PostprocessingControl::instance->SetFocusPoint(dofFocus, 1);
    PostprocessingControl::instance->SetFocalLength(dofFocalLength);
}

void NPCCharacter::unfocusDof() const {
    const Ref<PostprocessingControl>& effects = PostprocessingControl::instance;
    // Another speaker may have taken the focus since, so he gives it up only while it is still
    // his.
    if (dofFocus && effects && effects->focusObject == dofFocus) effects->SetFocusPoint(nullptr, 1);
}

void NPCCharacter::moveCamFocus(float time) {
    if (!camFocus) return;
    // Rises to 1 over camFocusMoveTime seconds and falls back at 1 a second. With 1.5, a talk of
    // 0.75 seconds brings it to 0.5, and the way back from there takes half a second.
    camFocusTween = clamp01(camFocusTween + (activeForInput ? time / camFocusMoveTime : -time));
    camFocus->strength = camFocusCurve(camFocusTween);
}

// --- NPCCharacterToCutscene

void NPCCharacterToCutscene::resumeCutscene() {
    // Unlike the base, this starts the cutscene even when an answer has called a next speaker.
    if (cutscene) cutscene->Trigger();
}

void NPCCharacterToCutscene::onStep() {
    NPCCharacter::onStep();
    // finish calls the overridden unfocusCamera, which only notes that the camera is kept, and
    // then starts the cutscene. The camera is let go in the first step in which that isn't
    // playing.
    if (!keepsCamera || (cutscene && cutscene->playing)) return;
    keepsCamera = false;
    // The base's method by name, since the override would only set keepsCamera again.
    NPCCharacter::unfocusCamera();
}
