#pragma once
#include "engine/engine.h"

class Canvas;
class Image;
class TouchControl;
class TouchStick;

/// Shows the on-screen controls while no pad is in use and neither a talk, a cutscene nor the
/// pause menu is on.
class SwapControlScheme : public Component {
public:
    static inline Ref<SwapControlScheme> instance;

    Ref<Canvas> touchCamera;                         // draws the on-screen controls
    std::vector<Ref<SceneObject>> hideableControls;  // can't be touched while they are arranged
    std::vector<Ref<Image>> proxySprites;            // show their places meanwhile
    Ref<TouchStick> leftStick;
    Ref<SceneObject> touchControlParent;  // all on-screen controls
    Ref<SceneObject> DebugControls;
    Ref<TouchControl> interactScreenWide;  // a touch anywhere interacts

    bool controllerActive = false;  // a pad is in use
    bool controlsHidden = false;

    void SetNonMenuControlsVisible(bool visible);
    void SetProxySpritesVisible(bool visible);
    void SetTouchCameraActive(bool active);
    void DisableFullScreenInteractButton();

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
};
