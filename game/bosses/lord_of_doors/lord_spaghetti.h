#pragma once
#include "engine/engine.h"

class Drawable;

/// The form in which the lord of doors leaves an arena: a long thin body, whose lead bone flies along
/// a path and draws the others after it. It glows up towards the end, and shrinks away there. Then an
/// ObjectActivator beside it opens the way on.
class LodSpaghetti : public Component {
public:
    // --- Set by the scene
    std::vector<Ref<SceneObject>> pointList;  // in their order; the last one may move
    Ref<SceneObject> moveBone;                // the lead bone
    float speed = 1, maxSpeed = 1;            // at the start, and once it is stretched
    float trackingSpeed = 1;                  // how fast it turns to the next point
    float scaleSpeed = 8;                     // how fast it shrinks in the end
    Vec3 baseScale{1}, stretchScale{0.3f, 1.9f, 0.3f};

    int index = 0;  // the next point

    /// 0 to 1: what the lord's cracks show.
    void SetCracks(float c);

    void onStart() override;
    void onFrame() override;

private:
    void stretch(float time);
    void vanish(float time);
    void flyTowards(Vec3 goal, float time);
    void glowUp(float time);
    void show();

    std::vector<Vec3> posList;
    std::vector<Ref<Drawable>> renderlist;
    float useSpeed = 0;
    float scaleTween = 0;  // 1: stretched
    float glow = 0;
    Vec3 diff{0}, dir{0};
    float cracks = 0;
    bool didSetCracks = false;
};
