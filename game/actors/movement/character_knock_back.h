#pragma once
#include "engine/engine.h"

class CharacterMovementControl;

/// Turns a blow into a push that fades along a curve.
class CharacterKnockBack : public Component {
public:
    Curve externalVelocityCurve;  // share of the push from its start to its end

    Ref<CharacterMovementControl> control;
    Vec3 externalVelocityVector{0};
    Vec3 externalForceVelocity{0};                                 // of this moment
    float externalVelocityMaxTime = 0, externalVelocityTimer = 0;  // seconds

    /// Replaces a push that runs. An empty curve means the component's own.
    virtual void ApplyExternalVelocity(Vec3 vector, float time, const Curve& curve = {});

    void onStart() override;
    void onStep() override;

private:
    Curve overrideCurve;
};
