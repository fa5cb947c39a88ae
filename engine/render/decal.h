#pragma once
#include "engine/render/drawable.h"

/// Paints its material on whatever solid surface lies inside its box, seen along the object's
/// forward axis: dirt, scorch marks, blood, light on the floor.
class Decal : public Drawable {
public:
    Vec3 size{1, 1, 1};  // its depth is z
    float strength = 1;
    float fadeAngle = 70;  // surfaces that turn away by more than this stay clean

    Decal() { shadowCasting = ShadowCasting::off; }

    Bounds bounds() const override;
    void draw(DrawList& to) const override;
};
