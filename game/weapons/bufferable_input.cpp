/*
 * Registers BufferableInput as a plain component and names no fields.
 */
#include "game/weapons/bufferable_input.h"

COMPONENT(BufferableInput, Component)
