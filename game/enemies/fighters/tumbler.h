#pragma once
#include "engine/engine.h"

class AI_Brain;
class AI_Dash;
class CharacterMovementControl;

/// Beside a fighter's brain: now and then he ducks on his way to the player, and comes like a ball.
class Tumbler : public Component {
public:
    // Set by the scene.
    float nearest = 2.5f, farthest = 7;  // how far off the player may be
    float duckTime = 0.45f;              // seconds
    Ref<SceneObject> figure;             // turns over as he rolls
    float figureMiddle = 0.7f;           // the height about which it turns

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    bool isOnHisWay() const;
    bool wantsToRoll() const;
    void roll();

    Ref<AI_Brain> brain;
    Ref<AI_Dash> dash;
    Ref<CharacterMovementControl> control;
    float ducking = 0;  // seconds until he rolls
};
