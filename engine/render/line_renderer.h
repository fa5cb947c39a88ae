#pragma once
#include <span>

#include "engine/render/drawable.h"

/// Width and colour from the first point (0) to the last (1).
struct Band {
    float width = 0.1f;
    Curve widthAlong;  // times the width; none: even
    Colour startColour = Colour::white, endColour = Colour::white;
    bool flat = false;        // horizontal instead of facing the camera
    float textureLength = 0;  // the texture repeats every so many units; 0: once along the whole
};

/// A line through points that faces the camera.
class LineRenderer : public Drawable {
public:
    std::vector<Vec3> points;
    Band band;
    bool inWorld = true;  // else the points move with the object
    bool closed = false;

    LineRenderer() { shadowCasting = ShadowCasting::off; }
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    std::span<const Vec3> inPlace() const;
};

/// A line along the way that the object has come.
class TrailRenderer : public Drawable {
public:
    Band band;                 // starts at the object
    float time = 1;            // seconds until a point is removed
    float minDistance = 0.1f;  // between two points
    bool emitting = true;

    TrailRenderer() { shadowCasting = ShadowCasting::off; }
    void clear();
    struct Point {
        Vec3 place{0};
        float age = 0;
    };
    /// Newest first.
    const std::vector<Point>& points() const { return way; }

    void onLateFrame() override;
    void onDisable() override { clear(); }
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    std::span<const Vec3> inPlace() const;
    std::vector<Point> way;
};

/// Lightning between two objects or places. Its path changes several times a second.
class LightningBolt : public Drawable {
public:
    Ref<SceneObject> start, end;      // none: uses the places below
    Vec3 startPlace{0}, endPlace{0};  // in the world; follow the objects, if there are any
    Band band;
    float stray = 0.12f;  // deviation from the straight line, as a part of its length
    float rate = 15;      // new paths a second
    int forks = 2;

    LightningBolt() { shadowCasting = ShadowCasting::off; }
    void onLateFrame() override;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    static inline int made = 0;
    int number = ++made;  // part of the seed
    float age = 0;        // in paths
};
