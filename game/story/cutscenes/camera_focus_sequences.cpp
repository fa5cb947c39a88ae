/*
 * Plays short camera sequences when a lock opens: a change of focus strength, a cut to another
 * place behind a black screen, a turn of the view, or a focus held during a speech. They build on
 * BaseLock, whose doUnlock() starts them, and their onFrame() carries them on by timers, tweens
 * and phases. Where the player's input is paused, it is held in the name of the component itself,
 * so the normal end and onDisable() both have to free it, or the player would stay stuck.
 */
#include "game/story/cutscenes/camera_focus_sequences.h"

#include "game/actors/player_global.h"
#include "game/core/button_target.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/rooms/game_room.h"

COMPONENT(CameraFocusObject_Unlock, BaseLock, FIELDS(focusStrength, maxTime, lockPlayerInput))
COMPONENT(CameraFocusTrigger, BaseLock,
          FIELDS(targetRoom, focusTime, blackOutTime, p1, p2, movementCurve, specialKeys,
                 specialTime))
COMPONENT(CameraFocusTriggerMove, BaseLock,
          FIELDS(focusTime, movementCurve, pauseInput, movingTarget))
COMPONENT(CameraFocusCutscene, BaseLock,
          FIELDS(targetSpeech, speechDelay, moveTime, movementCurve, maxStrength, finishedKey))

namespace {

void pausePlayer(Component& by) {
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(by);
}

void freePlayer(const Component& by) {
    if (PlayerGlobal::instance) PlayerGlobal::instance->UnPauseInput_Cutscene(by);
}

// The part of a whole that a frame covers: 0.02 of 2 seconds is 0.01. A length of zero or less
// gives 1, so the movement is complete at once instead of dividing by zero.
float share(float time, float of) { return of > 0 ? time / of : 1; }

/// Somebody talks to him, or he holds up a find: the picture stays with that until its end.
bool isPlayerListening() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player && (player->IsInputPausedTalk() || player->IsPickingUpitem());
}

}  // namespace

// --- CameraFocusObject_Unlock

void CameraFocusObject_Unlock::onStart() { focus = object().get<CameraFocusObject>(); }

void CameraFocusObject_Unlock::doLoadCheck() {  // instead of BaseLock's: it never plays again
    doneLoadCheck = true;
    if (!shouldUnlockImmediate()) return;
    logInfo("CAM UNLOCK LOADED AND UNLOCKED: ", object().name);
    // With played set, a later doUnlock() returns at once and the focus isn't shown again.
    unlocked = played = true;
}

void CameraFocusObject_Unlock::doUnlock() {
    if (std::exchange(played, true)) return;
    timer = 0;
    if (lockPlayerInput) pausePlayer(*this);
}

void CameraFocusObject_Unlock::onFrame() {
    BaseLock::onFrame();
    // A timer of 1 means at rest; doUnlock() sets it to 0 to start. The frame that reaches 1 still
    // applies the curve's end value before the player is freed.
    if (timer >= 1) return;
    timer = std::min(timer + share(Clock::frameTime(), maxTime), 1.0f);
    if (focus) focus->strength = focusStrength(timer);
    if (timer >= 1) freePlayer(*this);
}

void CameraFocusObject_Unlock::onDisable() {
    if (!played) return;
    // Cut short, it doesn't resume when enabled again, and the focus is left without strength.
    timer = 1;
    if (focus) focus->strength = 0;
    freePlayer(*this);
}

// --- CameraFocusTrigger

void CameraFocusTrigger::onStart() {
    finishedKey = object().get<BaseKey>();
    // The key on the same object records that the sequence has been seen, so it switches itself
    // off at the start.
    if (!finishedKey || !finishedKey->IsUnlocked(true)) return;
    unlocked = true;
    object().setOn(false);
}

void CameraFocusTrigger::doLoadCheck() {
    BaseLock::doLoadCheck();
    if (shouldUnlockImmediate()) unlocked = true;  // it was seen, whatever its delay
    // Without special keys show() keeps the ordinary focusTime.
    if (unlocked) specialKeys.clear();
}

void CameraFocusTrigger::Unlock(bool force) {
    // A request that comes while the player listens is not passed on to BaseLock; a forced one is.
    if (force || !isPlayerListening()) BaseLock::Unlock(force);
}

void CameraFocusTrigger::fade(bool out) const {
    // Has to match fadeTime in doUnlock() and next(): with a longer fade here, the cut could be
    // seen before the screen is black.
    constexpr float time = 0.6f;
    ScreenFade* fader = ScreenFade::instance.get();
    if (!fader) return;
    fader->SetColor(Colour::black, false);
    out ? fader->FadeOut(time, false) : fader->FadeIn(time, false);
}

void CameraFocusTrigger::doUnlock() {
    constexpr float fadeTime = 0.6f;
    // The phase doesn't return to fadingOut once left, so the sequence runs once; a running timer
    // means that the first fade is already under way.
    if (phase != Phase::fadingOut || timer > 0) return;
    logInfo("TRIGGER CAMERA FOCUS");
    fade(true);
    timer = fadeTime + blackOutTime;
    thisRoom = GameRoom::currentRoom;
    pausePlayer(*this);
    focusPos = p1 ? p1->position() : object().position();
}

void CameraFocusTrigger::onFrame() {
    BaseLock::onFrame();
    if (phase != Phase::fadingOut) move();
    if (countDown(timer, Clock::frameTime())) next();
}

void CameraFocusTrigger::move() {
    // Without both points the camera stays where show() has put it.
    if (!isAway || !p1 || !p2 || movementTween >= 1) return;
    movementTween = std::min(movementTween + share(Clock::frameTime(), focusTime), 1.0f);
    const Vec3 start = p1->position();
    focusPos = start + (p2->position() - start) * movementCurve(movementTween);
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->object().setPosition(focusPos);
}

// Called as the timer of a phase runs out. With blackOutTime 0.4 and focusTime 3 it takes 1 second
// to black, 3 of showing, 1 to black again and 0.5 after the return, 5.5 in all before the player
// is free.
void CameraFocusTrigger::next() {
    constexpr float fadeTime = 0.6f, waitAfter = 0.5f;
    switch (phase) {
        case Phase::fadingOut:
            phase = Phase::showing;
            // Must come before the timer is set, because show() may replace focusTime by
            // specialTime.
            show();
            timer = focusTime;
            break;
        case Phase::showing:
            phase = Phase::fadingBack;
            fade(true);
            timer = fadeTime + blackOutTime;
            break;
        case Phase::fadingBack:
            phase = Phase::back;
            comeBack();
            timer = waitAfter;
            break;
        case Phase::back:
            phase = Phase::done;
            freePlayer(*this);
            // Unlocked before saving, so that the save is made with the sequence marked as seen.
            if (finishedKey) finishedKey->Unlock();
            GameSave::SaveGameState();
            break;
        case Phase::done: break;
    }
}

/// The rig stands still, and the player isn't seen.
void CameraFocusTrigger::followPlayer(bool on) {
    if (CameraMovementControl::instance) CameraMovementControl::instance->setEnabled(on);
    if (PlayerGlobal::instance) PlayerGlobal::instance->object().setOn(on);
}

void CameraFocusTrigger::show() {
    if (targetRoom && targetRoom != thisRoom) targetRoom->ActivateRoom();
    fade(false);
    if (const Ref<CameraMovementControl>& rig = CameraMovementControl::instance) {
        // Kept before the cut, as comeBack() returns the camera to this spot.
        oldCamPos = rig->object().position();
        rig->CutTo(focusPos);
    }
    // An empty list is ruled out first, since all_of would call it fulfilled. An entry that refers
    // to nothing counts as unlocked.
    const bool isSpecial =
        !specialKeys.empty() &&
        std::all_of(specialKeys.begin(), specialKeys.end(),
                    [](const Ref<BaseKey>& one) { return !one || one->IsUnlocked(); });
    if (isSpecial) {
        logInfo("HOLD FOR SPECIAL TIME");
        focusTime = specialTime;
    }
    isAway = true;
    followPlayer(false);
}

void CameraFocusTrigger::comeBack() {
    // Reached from next() and from onDisable(); clearing the flag makes the second call do
    // nothing, and so does one before anything was shown.
    if (!std::exchange(isAway, false)) return;
    if (targetRoom && thisRoom && targetRoom != thisRoom) thisRoom->ActivateRoom();
    fade(false);
    if (CameraMovementControl::instance) CameraMovementControl::instance->CutTo(oldCamPos);
    followPlayer(true);
}

void CameraFocusTrigger::onDisable() {
    comeBack();
    freePlayer(*this);
}

// --- CameraFocusTriggerMove

void CameraFocusTriggerMove::forceOpen() {
    // Ends the sequence for good: isOver makes doUnlock() and onFrame() return early from then on.
    // The normal end comes through here as well.
    letGo();
    isOver = true;
}

void CameraFocusTriggerMove::Unlock(bool force) {
    if (force || !isPlayerListening()) BaseLock::Unlock(force);
}

void CameraFocusTriggerMove::doUnlock() {
    constexpr float delay = 0.1f;
    if (isOver) return;
    logInfo("TRIGGER CAMERA FOCUS");
    timer = delay;
    if (pauseInput) pausePlayer(*this);
}

void CameraFocusTriggerMove::onFrame() {
    BaseLock::onFrame();
    if (isOver) return;
    if (isMoving) move();
    if (!countDown(timer, Clock::frameTime())) return;
    // One timer serves twice. When the short delay runs out, isMoving was false and the movement
    // begins with focusTime; when that runs out it was true, and the sequence is over.
    if (std::exchange(isMoving, true)) return forceOpen();
    timer = focusTime;
    place = object().position();
}

void CameraFocusTriggerMove::move() {
    constexpr float follow = 2;  // share of the way a second
    // A moving target is followed softly, by a share of the distance left: 4 percent in a frame of
    // 0.02 seconds. Otherwise the place stays as it was when the movement began.
    if (movingTarget) place = blend(place, object().position(), follow * Clock::frameTime());
    movementTween = std::min(movementTween + share(Clock::frameTime(), focusTime), 1.0f);
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->LookAway(place, movementCurve(movementTween));
}

void CameraFocusTriggerMove::letGo() {
    isMoving = false;
    // Clears a pending delay too, so that a sequence stopped early doesn't start moving later.
    timer = 0;
    freePlayer(*this);
}

void CameraFocusTriggerMove::onDisable() { letGo(); }

// --- CameraFocusCutscene

void CameraFocusCutscene::onStart() { logInfo("Start CamFocusCutscene - Phase: ", int(phase)); }

void CameraFocusCutscene::setPhase(Phase next) {
    phase = next;
    logInfo("CamFocusCutscene - Phase: ", int(phase));
}

void CameraFocusCutscene::doUnlock() {
    if (std::exchange(didUnlock, true)) return;
    pausePlayer(*this);
    camFocusPoint.pos = object().position();
    setPhase(Phase::there);
}

void CameraFocusCutscene::onFrame() {
    BaseLock::onFrame();
    if (phase == Phase::idle) return;
    const float step = share(Clock::unscaledFrameTime(), moveTime);
    // The same tween runs up on the way there and down on the way back, so the return follows the
    // curve in reverse. Unscaled time keeps it going when the game's clock is slowed.
    movementTween = clamp01(movementTween + (phase == Phase::there ? step : -step));
    if (phase == Phase::back && movementTween <= 0) return letGo();
    if (phase == Phase::there && movementTween >= 1) speak();
    camFocusPoint.str = movementCurve(movementTween) * maxStrength;
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->AddFocusPoint(camFocusPoint);
}

// Called in each frame while the camera is fully there: it first waits out speechDelay, then
// triggers the speech once, and turns back when that is completed. With no speech, or one already
// completed, it turns back at once.
void CameraFocusCutscene::speak() {
    if (!targetSpeech || targetSpeech->IsCompleted()) {
        setPhase(Phase::back);
        // The key opens as the way back begins, not when the player is free again.
        if (finishedKey) finishedKey->Unlock();
        return;
    }
    if (speechDelay > 0 && !countDown(speechDelay, Clock::frameTime())) return;
    if (!std::exchange(didTrigger, true)) targetSpeech->Trigger();
}

void CameraFocusCutscene::letGo() {
    phase = Phase::idle;
    movementTween = 0;
    freePlayer(*this);
}

void CameraFocusCutscene::onDisable() {
    // The focus point was handed to the rig frame by frame, so it is withdrawn here before the
    // state is reset. didUnlock stays set, and the scene doesn't start a second time.
    if (CameraMovementControl::instance)
        CameraMovementControl::instance->ClearFocusPoint(camFocusPoint);
    letGo();
}
