#pragma once
#include "game/ui/ui_menu_controller.h"

/// The pause menu.
class UIMenuPauseController : public UIMenuController {
public:
    static inline Ref<UIMenuPauseController> instance;
    bool paused = false;
};
