#pragma once
#include "engine/engine.h"

class CamRightStickMove;
class Camera;
class CameraPlane;
class CameraRotationControl;

/// The root of the game's camera. Follows the player's focus, is pulled by everybody who hands in a
/// point in the same frame, and looks ahead where the right stick points.
class CameraMovementControl : public Component {
public:
    /// Owned by who hands it in.
    struct CamFocusPoint {
        Vec3 pos{0};
        float str = 1;  // share of the way from the points before it to this one
    };

    static inline Ref<CameraMovementControl> instance;

    // Set by the scene.
    Ref<SceneObject> trackTransform;
    float trackLerpSpeed = 8;  // share of the way a second

    bool canTrackFocus = false;  // the followed target gets back its full weight

    /// Stands still meanwhile.
    void SetCutsceneMode(bool on);
    bool IsInCutscene() const { return cutSceneMode; }
    void BecomeActive();
    /// At once, with what it follows.
    void SetPosition(Vec3 pos, bool clearFocus);
    /// Shows another place at once; what it follows stays where it is.
    void CutTo(Vec3 place);
    /// Whoever pulls the picture softly lets go and takes hold at once for this moment.
    bool HasJustJumped() const { return jumpTimer > 0; }
    void ClearAllFocusPoints(bool forceUpdate);
    void ClearFocusPoint(const CamFocusPoint& fp);
    /// The height follows within so many seconds from where it is, also while the player flies.
    void StartCamYTracking(float lerpTime);
    void StopCamYTracking();
    void SetMainFocusStrength(float str) { mainPoint.str = str; }
    void CanTrackFocus(bool able) { canTrackFocus = able; }
    /// Pulls beside all others, and fades by itself.
    void SetAdditiveFocusPoint(Vec3 p, float str) { addFocusPoint = {p, str}; }
    Vec3 GetMainFocusPoint() const { return position; }
    Vec3 GetFocusPos() const { return currentFocusPoint; }
    /// For one update; `fp` lives at least as long or is cleared.
    void AddFocusPoint(const CamFocusPoint& fp);
    /// For one update: this wall holds the picture back.
    void Limit(CameraPlane& wall);

    /// For one update: the picture goes this share of the way there, past all soft walls.
    void LookAway(Vec3 place, float share) { away = {place, share}; }

    /// For another camera that takes over for a while.
    void DisableMainCamera();
    void EnableMainCamera(bool snapPlayer);
    /// At the player's distance from the camera.
    Vec3 GetScreenPointInWorldSpace(Vec2 p) const;

    void onCreate() override { instance = this; }
    void onStart() override;
    void onLateFrame() override;

private:
    void follow();
    bool holdsHeight() const;
    Vec3 blendFocusPoints();
    Vec3 applyLimitations(Vec3 point);
    Vec3 keepPlayerInside(Vec3 middle);
    void startNextFrame();
    void snap();

    Ref<CameraRotationControl> rotationControl;
    Ref<CamRightStickMove> rightStick;
    Ref<Camera> cam;
    Vec3 position{0};  // the followed one, smoothed
    Vec3 currentFocusPoint{0};
    float jumpTimer = 0;
    float find = 0;  // how far the picture has turned to what the player holds up
    bool cutSceneMode = false;
    float yLerpValue = 0, yLerpTime = 0, startLerpY = 0;
    CamFocusPoint mainPoint, addFocusPoint{Vec3(0), 0}, away{Vec3(0), 0};
    std::vector<const CamFocusPoint*> focusPoints;
    std::vector<Ref<CameraPlane>> camLimitList;
};

/// Turns the right stick into a look ahead.
class CamRightStickMove : public Component {
public:
    static inline Ref<CamRightStickMove> instance;

    float maxDistance = 8;
    float speed = 5;  // share of the way a second
    Vec3 axis{0};

    Vec3 GetVector() const { return axis * maxDistance; }
    /// For a tenth of a second, as if the stick said so.
    void OverrideAxis(Vec3 direction);

    void onCreate() override { instance = this; }
    void onFrame() override;

private:
    Vec3 axisOverride{0};
    float overrideTimer = 0;
};
