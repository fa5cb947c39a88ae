#pragma once
#include "engine/audio/sound_name.h"
#include "game/world/signals/base_lock.h"

class CameraFocusObject;

/// Two leaves that swing open. It may wait for the player to come near, and let the camera look at
/// it while he stands still.
class TruthDoor : public BaseLock {
public:
    // Set by the scene.
    float openAngle = 90;
    Ref<SceneObject> leftDoor, rightDoor;
    float maxOpeningTime = 1;   // seconds
    float preOpenWaitTime = 0;  // seconds before that
    Curve openCurve;
    bool needsPlayerInRange = false;
    SoundName openSound;
    Ref<CameraFocusObject> inRangeCamFocus;            // may be none
    Curve camCurve;                                    // its strength
    std::vector<Ref<BaseKey>> forceKeysOffIfUnlocked;  // unlocked with it in a later visit

    float openTween = 0, camTween = 0;
    bool inRangeTriggered = true;

    void forceOpen() override;

    void onStart() override;
    void onFrame() override;

private:
    bool playerIsNear() const;
    void lookAtDoor();
    void lookBack();
    void swing();
    void place() const;
    bool pausedInput = false;
};

/// Unlocks a key once the player comes in.
class PlayerTriggerAreaKey : public Component {
public:
    Ref<BaseKey> targetKey;

    void onTriggerEnter(Collider& other) override;
};
