/*
 * Registers UIMenuKeyBindings as a component derived from UIMenu, naming no fields.
 */
#include "game/ui/ui_menu_key_bindings.h"

COMPONENT(UIMenuKeyBindings, UIMenu)
