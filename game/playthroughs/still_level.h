#pragma once
#include <span>

#include "engine/engine.h"

// A level in which only the player moves: for those who try out where he gets to. All of it happens at
// once, within a frame of the playthrough.
namespace scripted {

/// Seconds of a frame: long ones, as nobody watches, but at the end what is found has to hold in
/// those that a player has.
inline constexpr double longFrame = 0.14, usualFrame = 1.0 / 60;
inline double frameLength = longFrame;

void letPass(float seconds);

/// Of these types.
std::vector<Component*> findAll(std::span<const char* const> names);

/// Nobody fights, talks, hurts or leads away from now on, and no floor moves. All have come to rest.
void calmDown();
/// The player stands there, whole and at rest.
void put(Vec3 place);
void enterRoomAt(Vec3 place);

}  // namespace scripted
