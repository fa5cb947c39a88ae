/*
 * Registers the component, whose value SetCracked stores without clamping it.
 */
#include "game/effects/shine.h"

COMPONENT(Shine, Component)
