#pragma once
#include <optional>

#include "game/playthroughs/scripted_player.h"

class AI_Brain;

namespace scripted {

/// Off a tile that is about to go or onto which somebody leaps, and up a floor that somebody tilts; on firm
/// ground zero.
Vec3 wayToFirmGround();
/// The same as `wayTo`, but over the tiles that are left where he stands on tiles.
Vec3 wayOverTiles(Vec3 goal);
/// Of the sceptre that brings the tiles back, once some are gone and his foe is in the water.
std::optional<Vec3> findSceptre(const AI_Brain& foe);

}  // namespace scripted
