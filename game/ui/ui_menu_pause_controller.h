#pragma once
#include "game/ui/ui_menu_controller.h"

/// The pause menu.
class UIMenuPauseController : public UIMenuController {
public:
    static inline Ref<UIMenuPauseController> instance;
    bool paused = false;
    bool forceMenuBack = false;  // the options go back one level

    void UnPause() { paused = false; }
};
