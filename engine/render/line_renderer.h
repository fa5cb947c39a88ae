#pragma once
#include <span>

#include "engine/render/drawable.h"

/// How wide and of which colour a band is from its first point (0) to its last (1).
struct Band {
    float width = 0.1f;
    Curve widthAlong;  // times the width; none: even
    Colour startColour = Colour::white, endColour = Colour::white;
    bool flat = false;        // lies level instead of turning to the camera
    float textureLength = 0;  // the texture repeats every so many units; 0: once along the whole
};

/// A band along points that turns to the camera.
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

/// A band that the object leaves behind on its way.
class TrailRenderer : public Drawable {
public:
    Band band;                 // starts at the object
    float time = 1;            // seconds until a piece of it is gone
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

/// Lightning between two objects, or two places: another way several times a second, with forks.
class LightningBolt : public Drawable {
public:
    Ref<SceneObject> start, end;      // none: from and to these places in the world
    Vec3 startPlace{0}, endPlace{0};  // follow the objects, if there are any
    Band band;
    float stray = 0.12f;  // how far it leaves the straight way, as a part of its length
    float rate = 15;      // other ways a second
    int forks = 2;

    LightningBolt() { shadowCasting = ShadowCasting::off; }
    void onLateFrame() override;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    static inline int made = 0;
    int number = ++made;  // no two go the same way
    float age = 0;        // in ways
};
