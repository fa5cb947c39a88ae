#pragma once
#include "game/world/signals/base_lock.h"

class Animator;

/// A door that others move; it sounds, and shakes the ground when its clips say so.
class DoorLock : public BaseLock {
public:
    float waitTime = 0;  // seconds until the ground shakes
    float strength = 0;  // of the shake

    void doUnlock() override;

    // Called by the door's clips.
    void StartRumbleLight(float wait);
    void StartRumbleStrong(float wait);
    /// With a last jolt.
    void EndRumble(float power);

    void onFrame() override;
};

/// Opens by its own clip, and stays open.
class CryptDoor : public DoorLock {
public:
    bool openedAlready = false;

    void doUnlock() override;

    void onEnable() override;
    void onStart() override;

private:
    void standOpen();
    Ref<Animator> anim;
};
