#pragma once
#include "game/ai/ai_brain.h"

/// Only follows the player. What happens when it reaches him is up to what it carries.
class AI_Bumper : public AI_Brain {
public:
    void onStart() override;
    void onStep() override;
};

/// Does nothing, and no other brain knows of it.
class AI_Hooker : public AI_Brain {
public:
    void onStart() override {}  // instead of AI_Brain's: so nobody knows of it
};
