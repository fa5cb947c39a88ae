#pragma once
#include "engine/app/playthrough.h"
#include "engine/engine.h"
#include "game/actors/player_global.h"

// How the commands of a playthrough lead the player: with the stick and the buttons alone. All of
// them are routines that end when they are done and throw when he dies or gets stuck.
namespace scripted {

using Words = Playthrough::Words;

float number(const Words& words, std::size_t index, float otherwise = 0);
/// The x and z that the first two words tell, at the player's height.
Vec3 placeIn(const Words& words);

inline PlayerGlobal& player() { return *PlayerGlobal::instance; }
/// Where the player stands.
Vec3 here();
/// He is within its picture.
bool isSeenBy(const Camera& camera);
/// Until the next frame, and longer while there is no player because a scene loads.
Routine frame();
/// Real seconds, also while game time stands still.
Routine pause(float seconds);
void press(std::string_view action);
/// After the line `heal`, before his last heart goes.
inline bool isHealed = false;
void healInTime();

/// Ends the command, as it can't be done from where he stands.
[[noreturn]] void giveUp(std::string_view why);

/// Which way the stick leads him; zero lets it go.
void steer(Vec3 way);
/// The way to the next corner on the path there, or to the goal itself where no path is known.
Vec3 wayTo(Vec3 goal);

bool isWater(Vec3 place);
/// Neither a hole nor water.
bool isGround(Vec3 place);
/// There is ground all the way, and no wall.
bool isFree(Vec3 way, float length);

}  // namespace scripted
