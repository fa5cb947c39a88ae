#pragma once
#include "game/playthroughs/scripted_player.h"

namespace scripted {

/// As the crow flies, until he is so close.
Routine goStraight(Vec3 goal, float close = 0.35f);
/// Turns there and strikes once.
Routine strikeAt(Vec3 goal);

}  // namespace scripted
