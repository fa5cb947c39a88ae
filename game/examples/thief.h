#pragma once
#include "game/actors/damageable.h"

class LineRenderer;

/// Reaches out of the level for the last point of the player's health, holds it for a while and
/// takes it away. Blows drive it off: the boss's bar shows how much it can still bear.
class Thief : public Damageable {
public:
    // Set by the scene.
    Ref<SceneObject> hand;
    Ref<LineRenderer> arm;
    float sight = 9;                              // how near the player comes before it reaches
    float reachTime = 1, holdTime = 1, rest = 3;  // seconds
    Curve reachCurve;

    int stolen = 0;

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
    void onFrame() override;
    void onCameraBegin(Camera&) override;

private:
    enum class Phase { resting, reaching, holding, returning };
    void next();
    void enter(Phase phase, float time);
    void moveHand();
    bool seesHealth() const;
    Phase phase = Phase::resting;
    float timer = 0, phaseTime = 1;
    Vec3 restPlace{0}, from{0};
    Quat restRotation = noTurn;
};
