#pragma once
#include "engine/engine.h"

class CameraFocusObject;
class NPCCharacter;
class ParticleSystem;
class VirtualCamera;

/// The soul of a silent servant. It flies to the player and into him; he is lifted up, somebody speaks,
/// one of his powers is a better one from then on, and he wakes elsewhere. Begins when it is switched on.
class UpgraderSoul : public Component {
public:
    // --- Set by the scene
    std::string upgradeKey;               // the name of one of the powers
    std::string targetScene, targetDoor;  // where he wakes
    Ref<SceneObject> silentServant;       // gone once it is in him
    Ref<NPCCharacter> speech;
    Ref<VirtualCamera> vCam;  // looks at the end. May be none

    // --- Set by the template
    Curve height;
    float moveTime = 2;  // seconds of its flight
    float maxHeight = 6;
    Colour flashColor = Colour::white;
    Ref<SceneObject> visuals, endSoul;  // its look, and that after it is in him
    float delay = 1;                    // seconds before it moves
    float fadeOut = 1;                  // seconds from the flash to the end
    float playerDelay = 1;              // seconds before he is lifted
    float playerMaxHeight = 10;

    void SetMidPoint(SceneObject* t) { midPoint = t; }
    void SetCam(CameraFocusObject* c);
    /// The power is the player's already, should he quit or die before it is shown. Then its
    /// achievement is announced when his record is read again.
    void Promise() const;

    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void fly(float time);
    void absorb();
    void showEnd();
    void liftPlayer(float time);
    void placePlayer() const;
    void giveUpgrade();
    void leave();

    Ref<SceneObject> midPoint;  // of the arena
    Ref<CameraFocusObject> camFocus;
    Ref<ParticleSystem> particles;
    float timer = 0, scale = 0;  // 0 to 1
    Vec3 startPos{0};
    Vec3 startPlayerPos{0};
    Quat startPlayerRot = noTurn, endPlayerRot = turnAbout(axis::up, -45);
    float playerTween = 0;
    bool absorbed = false, didUpgrade = false, didPauseInputCutscene = false;
    float endTimer = 0, finalTimer = 0;  // seconds
};
