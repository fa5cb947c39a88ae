/*
 * Registers a component with a single flag: buffering twice leaves one action waiting.
 */
#include "game/input_camera/bufferable_input.h"

COMPONENT(BufferableInput, Component)
