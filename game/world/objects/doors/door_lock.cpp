/*
 * Sounds and shakes for doors that open on a lock. The rumble calls only arm a countdown; the
 * frame step starts a long shake when it runs out, and the end call stops that shake. A second
 * kind of door plays its own animation and remembers that it has opened.
 */
#include "game/world/objects/doors/door_lock.h"

#include "engine/animation/animator.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(DoorLock, BaseLock, CALLS(StartRumbleLight, StartRumbleStrong, EndRumble))
COMPONENT(CryptDoor, DoorLock)

void DoorLock::doUnlock() { SoundEngine::Event("DoorOpen", &object()); }

void DoorLock::StartRumbleLight(float wait) {
    waitTime = wait;
    strength = 1;
}

void DoorLock::StartRumbleStrong(float wait) {
    constexpr float strong = 1.4f;
    ScreenShake::StopShake();
    waitTime = wait;
    strength = strong;
}

void DoorLock::EndRumble(float power) {
    constexpr float weakest = 0.1f;
    constexpr int steps = 12;
    waitTime = 0;  // one that hasn't begun would never end
    ScreenShake::StopShake();
    if (power > weakest) ScreenShake::ShakeXY(power * 4, power * 8, steps, 0);
}

void DoorLock::onFrame() {
    constexpr int untilItIsStopped = 1000;  // steps
    BaseLock::onFrame();
    if (countDown(waitTime, Clock::frameTime())) ScreenShake::Shake(strength, untilItIsStopped, -1);
}

// --- By its own clip

void CryptDoor::onStart() {
    need(*this, anim);
    // Until this is set standOpen does nothing, so an onEnable that comes before onStart doesn't
    // touch the unset animator.
    openedAlready = shouldUnlock();
    standOpen();
}

void CryptDoor::standOpen() {
    if (openedAlready) anim->play("FullyOpen");
}

/// An animator forgets its pose while it is off.
void CryptDoor::onEnable() { standOpen(); }

void CryptDoor::doUnlock() {
    // Lets the next onEnable show the open pose again.
    openedAlready = true;
    anim->setTrigger("open");
    SoundEngine::Event("CryptDoorOpen", &object());
}
