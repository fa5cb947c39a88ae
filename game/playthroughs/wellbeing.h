#pragma once
#include "game/playthroughs/scripted_player.h"

// Whether the player can go on, whatever has happened to him. What is wrong throws.
namespace scripted {

/// Out of menus, talks and cutscenes, as somebody does who wants to get on.
Routine getFree();

/// What belongs to his body and is seen of him, to be compared later.
std::string describeBody();

/// He has all that he needs and sees himself, nothing holds him or the world, and he can walk, roll,
/// strike and shoot. Enemies are gone afterwards.
Routine checkWellbeing(std::string bodyBefore);

}  // namespace scripted
