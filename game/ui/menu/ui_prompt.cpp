/*
 * Asks a yes or no question and hands the answer to its master, to the listeners of answered and
 * to basicMaster. Enabling starts the pop-in, and wake picks the first answer at the end of the
 * first frame. Answering doesn't close the prompt by itself: LoseFocus starts a delay and then a
 * shrink, both in unscaled time. The timed kind counts down while it has control and then reports
 * No to its master.
 */
#include "game/ui/menu/ui_prompt.h"

#include "engine/ui/text.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/buttons.h"
#include "game/ui/menu/ui_button.h"
#include "game/ui/menu/ui_menu.h"
#include "game/ui/menu/ui_selection_cursor.h"

COMPONENT(UIPrompt, UIObject,
          FIELDS(buttonYes, buttonNo, master, npcMaster, basicMaster, id, cursor, confirmSound,
                 promptCloseTime, promptCloseDelayTime))
COMPONENT(UIPromptTimed, UIPrompt)

namespace {
// A value of 1 runs out in a tenth of a second: with frames of 0.02 s the pop-in scale goes 0.2,
// 0.4, 0.6 and on to 1.
constexpr float popsPerSecond = 10;
}

void UIPrompt::onEnable() {  // instead of UIObject's: it pops up by itself
    logInfo("Enable prompt: ", object().name);
    isPromptAwake = false;
    // Yes is selected at opening without the button's sound, whose setting is put back right
    // after.
    const bool sound = std::exchange(buttonYes->playSound, false);
    onLeftEvent();
    buttonYes->playSound = sound;
    SoundEngine::Event("PromptConfirmationAppear", &object());
    intro = 1;
    closeTween = closeDelay = 0;
    object().setLocalScale(Vec3(0));
}

/// Its menu went while it was closing: it doesn't come back with it.
void UIPrompt::onDisable() {
    if (willGoInactive && (closeTween > 0 || closeDelay > 0)) object().setOn(false);
}

void UIPrompt::wake() {
    isPromptAwake = true;
    forceStartNo ? onRightEvent() : onLeftEvent();
}

void UIPrompt::onFrame() {  // instead of UIObject's: after its first look, it takes keys
    const float time = Clock::unscaledFrameTime();
    if (intro > 0) {
        intro = std::max(intro - popsPerSecond * time, 0.0f);
        object().setLocalScale(Vec3(1 - intro));
    }
    updateClose(time);
    if (Clock::timeScale() <= 0) onStep();
    // Comes after the step, so the start answer replaces a direction taken in this first frame.
    if (!isPromptAwake) wake();
}

void UIPrompt::updateClose(float time) {
    // The shrink waits until the frame after the delay has run out.
    if (closeDelay > 0) {
        closeDelay -= time;
        return;
    }
    if (closeTween <= 0) return;
    closeTween = std::max(closeTween - popsPerSecond * time, 0.0f);
    // closeTween is timer and scale in one, so a promptCloseTime of 1 starts the shrink at full
    // size.
    object().setLocalScale(Vec3(closeTween));
    if (closeTween <= 0 && willGoInactive) object().setOn(false);
}

void UIPrompt::onStep() {
    // Who was asked while he walked may answer with the stick still held.
    if (hasControl && confirmTapped()) return onClickEvent();
    UIObject::onStep();
    // Held rather than tapped, so a back button pressed during the pop-in and kept down answers No
    // once intro reaches 0.
    if (intro > 0 || !hasControl || !Buttons::Held("MenuBack")) return;
    onRightEvent();
    onClickEvent();
}

void UIPrompt::select(bool answer) {
    yes = answer;
    UIButton& chosen = answer ? *buttonYes : *buttonNo;
    chosen.Highlight();
    (answer ? buttonNo : buttonYes)->DeHighlight();
    if (cursor) cursor->selectedObject = &chosen;
}

void UIPrompt::onClickEvent() {
    if (intro > 0) return;
    logInfo("CLICK");
    tellAnswer();
}

void UIPrompt::tellAnswer() {
    // Copied first, because the master's Close may lead to this prompt opening again, which sets
    // yes anew.
    const bool answer = yes;
    if (master) master->Close(id, answer);
    answered(*this, answer);
    SoundEngine::Event(answer ? confirmSound : "PromptConfirmationClose", &object());
    if (cursor) cursor->OptionSelected();
    if (basicMaster) basicMaster->send(answer ? "PromptClicked_Yes" : "PromptClicked_No");
}

void UIPrompt::GotClicked(UIButton& button) {
    select(buttonYes == &button);
    onClickEvent();
}

void UIPrompt::GotPointedAt(UIButton& button) {
    if (hasControl) select(buttonYes == &button);
}

/// Asked again while it still closes, it opens anew.
void UIPrompt::gainFocus() {
    // Must precede the base call, because ForceClosed takes control away. It also switches the
    // object off, so that GainFocus can switch it on afresh.
    if (closeTween > 0) ForceClosed();
    UIObject::gainFocus();
}

void UIPrompt::LoseFocus(bool changeActiveState) {
    loseFocus();
    willGoInactive = changeActiveState;
    closeTween = promptCloseTime;
    closeDelay = promptCloseDelayTime;
}

void UIPrompt::ForceClosed() {
    LoseFocus(true);
    // Cleared before the object goes off, so onDisable finds no close under way.
    closeTween = closeDelay = 0;
    object().setLocalScale(Vec3(0));
    object().setOn(false);
}

// --- UIPromptTimed

void UIPromptTimed::onEnable() {
    constexpr float timeToAnswer = 10.9f;  // shown without its fraction
    UIPrompt::onEnable();
    timer = timeToAnswer;
}

void UIPromptTimed::wake() {
    isPromptAwake = true;
    onRightEvent();
}

void UIPromptTimed::onFrame() {
    UIPrompt::onFrame();
    if (itemInfoTextArea) itemInfoTextArea->text = std::to_string(int(timer));
    if (!hasControl) return;
    timer -= Clock::unscaledFrameTime();
    // The timer stays at or below 0, so this repeats each frame until the master takes control
    // away.
    if (timer <= 0) Revert();
}

void UIPromptTimed::Revert() {
    if (master) master->Close(id, false);
}
