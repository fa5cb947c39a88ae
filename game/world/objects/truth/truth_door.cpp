/*
 * Opens a door of two leaves once its lock is unlocked, and unlocks a key when the player enters
 * an area. onFrame() goes through the stages in order: the player coming near, the wait, then the
 * swing. The camera runs beside the last two, turning to the door while openTween is below 1 and
 * back afterwards. camTween and pausedInput carry its state from frame to frame.
 */
#include "game/world/objects/truth/truth_door.h"

#include "engine/core/living.h"
#include "engine/physics/collider.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(TruthDoor, BaseLock,
          FIELDS(openAngle, leftDoor, rightDoor, maxOpeningTime, preOpenWaitTime, openCurve,
                 needsPlayerInRange, openSound, inRangeCamFocus, camCurve, forceKeysOffIfUnlocked))
COMPONENT(PlayerTriggerAreaKey, Component, FIELDS(targetKey))

void TruthDoor::onStart() {
    inRangeTriggered = !needsPlayerInRange;
    if (inRangeCamFocus) inRangeCamFocus->object().setOn(false);
    // Only a door whose keys are unlocked at the start passes this on. One that is opened later
    // leaves these keys alone.
    if (forceKeysOffIfUnlocked.empty() || !KeysAreUnlockedImmediate()) return;
    for (BaseKey& one : living(forceKeysOffIfUnlocked)) one.Unlock();
}

void TruthDoor::forceOpen() {
    inRangeTriggered = true;
    preOpenWaitTime = 0;
    // A full tween keeps onFrame() from calling swing() and lookAtDoor(), so the door stands open
    // without sound, shake or camera.
    openTween = 1;
    place();
}

void TruthDoor::onFrame() {
    BaseLock::onFrame();
    if (!unlocked) return;
    if (!inRangeTriggered) {
        // Once the player has been near, this stays true, and the door goes on even if he leaves.
        inRangeTriggered = playerIsNear();
        return;
    }
    // Stands before the wait, so the camera already turns while preOpenWaitTime runs down.
    if (inRangeCamFocus) openTween < 1 ? lookAtDoor() : lookBack();
    if (preOpenWaitTime > 0)
        countDown(preOpenWaitTime, Clock::frameTime());
    else if (openTween < 1)
        swing();
}

bool TruthDoor::playerIsNear() const {
    constexpr float near = 40;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const SceneObject& door = leftDoor ? *leftDoor : object();
    return player && distance(player->object().position(), door.position()) < near;
}

void TruthDoor::lookAtDoor() {
    constexpr float lookTime = 3;
    if (camTween >= 1) return;
    inRangeCamFocus->object().setOn(true);
    camTween = std::min(camTween + Clock::frameTime() / lookTime, 1.0f);
    inRangeCamFocus->strength = camCurve(camTween);
    // The flag lets the input be paused once and pairs it with the one release in lookBack().
    // Without a player it is tried again in the next frame.
    if (!pausedInput && PlayerGlobal::instance) {
        PlayerGlobal::instance->PauseInput(*this);
        pausedInput = true;
    }
}

void TruthDoor::lookBack() {
    constexpr float lookBackTime = 2;
    if (std::exchange(pausedInput, false) && PlayerGlobal::instance)
        PlayerGlobal::instance->UnPauseInput(*this);
    if (camTween <= 0) return;
    // Goes back from wherever the look had got to. If the door was open after 1.5 of the 3
    // seconds, camTween is 0.5 and the way back takes 1 second.
    camTween = std::max(camTween - Clock::frameTime() / lookBackTime, 0.0f);
    inRangeCamFocus->strength = camCurve(camTween);
    if (camTween <= 0) inRangeCamFocus->object().setOn(false);
}

void TruthDoor::swing() {
    // openTween is 0 only in the first frame of the swing, so the sound comes once.
    if (openTween <= 0) SoundEngine::Event(openSound, &object());
    openTween = std::min(openTween + Clock::frameTime() / maxOpeningTime, 1.0f);
    place();
    if (openTween >= 1) ScreenShake::Shake(4, 8, 0);
}

void TruthDoor::place() const {
    const float angle = openCurve(openTween) * openAngle;
    if (leftDoor) leftDoor->setLocalRotation(turnAbout(axis::up, -angle));
    if (rightDoor) rightDoor->setLocalRotation(turnAbout(axis::up, angle));
}

void PlayerTriggerAreaKey::onTriggerEnter(Collider& other) {
    if (other.object().tag == "Player" && targetKey && targetKey->IsLocked()) targetKey->Unlock();
}
