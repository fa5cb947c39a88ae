/*
 * Blends the heading alone and rebuilds the rotation from it, which drops any tilt.
 */
#include "game/ai/turning.h"

void turnToFace(SceneObject& who, Vec3 way, float share) {
    who.setRotation(turnAbout(axis::up, blendAngle(who.eulerAngles().y, heading(way), share)));
}
