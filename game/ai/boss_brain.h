#pragma once
#include "game/actors/damageable.h"
#include "game/ai/ai_brain.h"

class AILookAtIK;

/// The brain of a boss whose fight is started by his intro, or who has weak spots.
class _BOSS : public AI_Brain {
public:
    Ref<AILookAtIK> ikLookAt;  // may be none
    bool startedFight = false;

    virtual void StartFight() { startedFight = true; }
    bool HasFightStarted() const { return startedFight; }
    /// 0 to 1.
    float GetHealthPercent() const { return dmg ? dmg->GetCurrentHealthPercent() : 0; }
    /// One of his weak spots was struck.
    virtual void FinalHit() {}

    void onStart() override;
};
