#pragma once
#include "game/ui/ui_menu.h"

/// The page on which the player changes keys and buttons.
class UIMenuKeyBindings : public UIMenu {};
