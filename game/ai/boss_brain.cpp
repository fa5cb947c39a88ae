/*
 * Looks up the boss's companions at start; without a Damageable his health reads 0.
 */
#include "game/ai/boss_brain.h"

#include "game/ai/ai_look_at_ik.h"

COMPONENT(_BOSS, AI_Brain, CALLS(StartFight))

void _BOSS::onStart() {
    AI_Brain::onStart();
    ikLookAt = object().get<AILookAtIK>();
    dmg = object().get<Damageable>();
}
