#pragma once
#include "engine/engine.h"

class Body;
class ParticleSystem;

/// A thrown boomerang: flies out, hovers and comes back to its thrower, and hurts the player on all of
/// the way. A wall sends it back at once.
class Boomerang : public Component {
public:
    enum class BoomerangePhase { None, Thrown, Hover, Returning };

    // --- Set by the template
    float waitTime = 0.5f;   // seconds at the far end
    float spinSpeed = 1;     // turns a second
    float maxDistance = 20;  // how far it flies out
    float throwSpeed = 1;    // units a second
    Curve killCurve;         // its size, over the second in which it vanishes without a thrower

    BoomerangePhase phase = BoomerangePhase::None;

    /// `initialAngle` is its heading in his hand.
    void Throw(SceneObject& from, Vec3 to, float initialAngle);

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    void fly();
    void comeBack();
    void turnBackAtWall();
    void vanish();
    void dropDust() const;
    void spin();

    Ref<Body> body;
    Ref<ParticleSystem> particles;  // dust on the floor below it
    Ref<SceneObject> returnToTransform;
    Vec3 startPos{0};
    float timer = 0;      // seconds of hovering
    float spinAngle = 0;  // degrees
    float killTween = 0;
};
ENUM_NAMES(Boomerang::BoomerangePhase, "None", "Thrown", "Hover", "Returning")
