/*
 * Brings objects in line with how far the story has come, judged by unlocked keys. Each check goes
 * through the stages by showStage, which begins the latest one reached and ends those before it.
 * The used flag lets a stage act just once, so checking in every frame does no harm.
 */
#include "game/story/cutscenes/story_stages.h"

#include "game/core/base_key.h"
#include "game/core/game_save.h"

RECORD(CutsceneControl::CutsceneStage, FIELDS(keyId, turnOn, turnOff, triggerEvent))
RECORD(CutsceneControlRealKeys::CutsceneStage, FIELDS(key, turnOn, turnOff, triggerEvent))
COMPONENT(CutsceneControl, Component, FIELDS(stages, onLoadOnly, onEnableOnly))
COMPONENT(CutsceneControlRealKeys, Component, FIELDS(stages, onLoadOnly) CALLS(ForceCheck))

void StoryStage::begin(bool callsFirst) {
    if (std::exchange(used, true)) return;
    // CutsceneControl calls the event before the objects change, CutsceneControlRealKeys after.
    if (callsFirst) triggerEvent();
    if (turnOff) turnOff->setOn(false);
    if (turnOn) turnOn->setOn(true);
    if (!callsFirst) triggerEvent();
}

void StoryStage::end() {
    // A stage that was passed over gets neither its event nor its turnOn, and being marked as used
    // it can't begin later.
    if (!std::exchange(used, true) && turnOff) turnOff->setOn(false);
}

namespace {

/// From the last stage back: the first one met that is reached begins, all before it are over.
template <class Stages, class IsReached>
void showStage(Stages& stages, bool callsFirst, IsReached isReached) {
    // Of three stages with the first two reached, the third is passed by, the second begins and
    // the first ends. Once the third is reached it begins, and the others, already used, do
    // nothing.
    bool isLater = true;
    for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage) {
        if (!isLater) {
            stage->end();
        } else if (isReached(*stage)) {
            isLater = false;
            stage->begin(callsFirst);
        }
    }
}

}  // namespace

// --- CutsceneControl

void CutsceneControl::onStart() {
    if (onLoadOnly) check();
}

void CutsceneControl::onEnable() {
    if (onEnableOnly) check();
}

void CutsceneControl::onFrame() {
    if (!onLoadOnly && !onEnableOnly) check();
}

void CutsceneControl::check() {
    showStage(stages, true, [](const CutsceneStage& stage) {
        if (!GameSave::GetSaveData()->IsKeyUnlocked(stage.keyId)) return false;
        // Asked before begin sets the flag, so the message appears once and not in every frame.
        if (!stage.used) logInfo("Cutscene Control - next: ", stage.keyId);
        return true;
    });
}

// --- CutsceneControlRealKeys

void CutsceneControlRealKeys::onStart() {
    if (onLoadOnly) check();
}

void CutsceneControlRealKeys::onFrame() {
    if (!onLoadOnly) check();
}

void CutsceneControlRealKeys::check() {
    // A stage without a key counts as reached, so in first place it serves when no other is.
    showStage(stages, false,
              [](const CutsceneStage& stage) { return !stage.key || stage.key->IsUnlocked(); });
}

void CutsceneControlRealKeys::ForceCheck() {
    showStage(stages, false,
              [](const CutsceneStage& stage) { return !stage.key || stage.key->IsUnlocked(true); });
}
