#pragma once
#include "game/playthroughs/scripted_player.h"

namespace scripted {

/// Where he fights. He lets go who leaves it, so that nobody leads him through the whole level.
struct Arena {
    Vec3 middle;
    float range;
    std::string_view name = {};  // whom he is after; others only when they are near
    bool dodges = true;          // else he only strikes
};

/// One move in a fight with whoever is there: a step, a blow, or a roll out of the way of one.
Routine makeMove(Arena arena);

}  // namespace scripted
