#pragma once
#include "engine/core/random.h"

/// The chances of what is only to be seen. They are not those of the game: one more lamp that flickers
/// must not change how a fight goes that is played again with the same seed.
Random& looks();
