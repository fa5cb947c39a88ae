/*
 * Registers ButtonTarget as a component, with Trigger and Reset as its calls.
 */
#include "game/core/button_target.h"

COMPONENT(ButtonTarget, Component, CALLS(Trigger, Reset))
