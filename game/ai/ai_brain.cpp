#include "game/ai/ai_brain.h"

COMPONENT(AI_Brain, Component)

void AI_Master::Clear() {
    logInfo("Clear master ai: ", brainList.size());
    brainList.clear();
}
