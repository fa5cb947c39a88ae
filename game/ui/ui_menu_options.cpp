/*
 * Registers UIMenuOptions as a component derived from UIMenu, naming no fields.
 */
#include "game/ui/ui_menu_options.h"

COMPONENT(UIMenuOptions, UIMenu)
