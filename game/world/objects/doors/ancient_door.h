#pragma once
#include "game/core/save_key.h"
#include "game/world/signals/base_lock.h"

class AncientDoorLights;
class Animator;
class BoxCollider;
class ButtonPromptArea;

/// The great old door. By day it opens for good, once its lock is open and its flag is set; by night
/// it waits for the morning.
class OpeningDoor : public BaseLock {
public:
    // --- Set by the scene.
    Ref<Animator> hingeAnim, doorAnim;
    SaveKey openKeyId;                    // none: it stands open
    SaveKey unlockKeyId;                  // set once the lock opens
    SaveKey waitsForDayId;                // set while only the night keeps it shut
    Ref<BoxCollider> frontTrigger;        // the way through
    Ref<BoxCollider> backCollider;        // stops the player while he is behind the door
    Ref<ButtonPromptArea> prompt;         // only while it is shut; may be none
    std::vector<Ref<BaseKey>> lightkeys;  // lit one after the other, as flags come together
    std::vector<SaveKey> stringKeys;      // those flags

    // --- State
    bool opened = false;
    int keyCount = 0;

    void open();
    /// The player is on its far side.
    void SetBehind(bool behind);
    void updateLights();

    void Unlock(bool force) override;

    void onStart() override;
    void onStep() override;

private:
    bool mayOpen() const;
    void wake();
    void letThrough() const;
    bool isAwake = false;  // it has been day since the level began
    bool playStartSound = true;
};

/// Tells the ancient door on which side of it the player is.
class BehindChecker : public Component {
public:
    Ref<OpeningDoor> target;
    bool behind = false;

    void onTriggerEnter(Collider& other) override;
};
