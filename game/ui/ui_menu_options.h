#pragma once
#include "game/ui/ui_menu.h"

/// The page of the player's settings.
class UIMenuOptions : public UIMenu {};
