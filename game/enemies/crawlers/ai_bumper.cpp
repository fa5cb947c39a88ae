/*
 * Two minimal brains: one sends its pathfinder towards the player in every step, the other does
 * nothing.
 */
#include "game/enemies/crawlers/ai_bumper.h"

#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"

COMPONENT(AI_Bumper, AI_Brain)
COMPONENT(AI_Hooker, AI_Brain)

void AI_Bumper::onStart() {
    AI_Brain::onStart();
    need(*this, pathfinder);
}

void AI_Bumper::onStep() {
    constexpr float nearGoal = 2;
    if (PlayerGlobal::instance) pathfinder->MoveToPoint(playerPosition(), nearGoal);
}
