#pragma once
#include "game/core/button_target.h"
#include "game/core/save_key.h"

class BoxCollider;
class MeshRenderer;

/// A grate over the sewers, which connect all grates of a level. A plunging player breaks through
/// it; then the passages below glow around him, wherever he goes. A prompt inside lets him out.
class SewerControl : public ButtonTarget {
public:
    static inline std::vector<Ref<SewerControl>> sewerList;  // of the level
    static inline Ref<SewerControl> currentSewerControl;     // entered or left last

    // --- Set by the scene.
    SaveKey spanId;              // set once he has been in
    Ref<SceneObject> grate;      // spins about its x axis
    Ref<SceneObject> sewerRoot;  // what is seen only from inside
    float maxVisualRadius = 9;   // how far he sees there
    float pulseSpeed = 2;        // radians a second
    float pulseStrength = 0.2f;
    bool moveCamera = false;
    Vec3 cameraRotation{0};                      // of the camera's pivot while he is inside
    float rotateMax = 360, exitRotateMax = 360;  // degrees
    Curve spin;                                  // of the grate
    Curve playerExit;                            // of the way up

    bool inside = false;  // the player is in the sewers

    /// The player has plunged into this one.
    void EnterSewer();
    /// He leaves through this one.
    void ExitSewer();
    void Trigger() override;

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    static void lightPlayer(bool on);
    void showPassages(bool on);
    void resetFromOutside();
    void fadeAway(float time);
    void glowAroundPlayer(float time);
    void lightPassages(float radiusNow);
    void spinOpen(float time);
    void liftPlayer(float time);

    std::vector<Ref<MeshRenderer>> mRend;
    Ref<BoxCollider> enterCollider;
    float radius = 0, sine = 0;
    float delay = 0;                             // seconds until the passages appear
    float rotateTween = 1, exitRotateTween = 1;  // of the spins: 0 to 1
    Vec3 startExitPos{0};
};
