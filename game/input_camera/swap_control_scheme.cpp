#include "game/input_camera/swap_control_scheme.h"

#include "engine/core/living.h"
#include "engine/input/touch_controls.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/actors/player_global.h"
#include "game/core/touch_control_config.h"
#include "game/input_camera/touch_control_editor.h"

COMPONENT(SwapControlScheme, Component,
          FIELDS(touchCamera, hideableControls, proxySprites, leftStick, touchControlParent,
                 DebugControls, interactScreenWide, controllerActive, controlsHidden))

void SwapControlScheme::onCreate() { instance = this; }

void SwapControlScheme::onStart() {
    need(*this, interactScreenWide, leftStick, touchControlParent, touchCamera);
    if (DebugControls) DebugControls->setOn(false);
}

void SwapControlScheme::onFrame() {
    leftStick->centreOnFirstTouch = TouchControlConfig::GetDynamicJoystick();
}

void SwapControlScheme::SetNonMenuControlsVisible(bool visible) {
    if (scenes::isOpen("TitleScreen")) return;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (player && (player->IsInputPausedTalk() || player->IsInputPausedCutscene() ||
                   player->IsInputPausedMenu()))
        visible = false;

    const bool show = visible && !controllerActive;
    controlsHidden = !show;
    const TouchControlEditor* editor = TouchControlEditor::instance.get();
    const bool inPlay = player && !player->IsInputPausedMenu();
    if (editor && !editor->isInEditMode && inPlay) interactScreenWide->setEnabled(controlsHidden);
    touchControlParent->setOn(show);
}

void SwapControlScheme::SetProxySpritesVisible(bool visible) {
    if (visible) {
        touchControlParent->setOn(true);
        if (!controlsHidden) return;
    }
    for (Image& sprite : living(proxySprites)) sprite.colour.a = visible ? 1 : 0;
    for (const Ref<SceneObject>& hideable : hideableControls)
        if (hideable)
            for (TouchControl* control : hideable->getAllInChildren<TouchControl>(true))
                control->setEnabled(!visible);
}

void SwapControlScheme::SetTouchCameraActive(bool active) { touchCamera->setEnabled(active); }

void SwapControlScheme::DisableFullScreenInteractButton() { interactScreenWide->setEnabled(false); }
