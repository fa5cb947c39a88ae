#pragma once
#include "engine/render/texture.h"
#include "engine/scene/component.h"

/// Shines on everything that isn't too far away, whatever its layer and that of the thing. The
/// brightest sun with shadows casts them.
class Light : public Component {
public:
    enum class Kind { sun, point, spot };  // sun and spot shine along the object's forward axis
    Kind kind = Kind::point;
    Colour colour = Colour::white;
    float intensity = 1;
    float range = 10;
    float angle = 30;  // the whole opening of a spot, in degrees

    bool shadows = true;
    float shadowStrength = 1;
    float shadowBias = 0.05f, shadowNormalBias = 0.4f;  // in texels, beyond what the map needs
    float shadowNearPlane = 0.2f;  // changes nothing: the map reaches all that casts
    int shadowResolution = 2048;

    /// A picture that the sun throws on the world, white where it shines; repeats every
    /// `cookieSize` units.
    Texture cookie;
    float cookieSize = 10;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
ENUM_NAMES(Light::Kind, "sun", "point", "spot")

/// The light that comes from everywhere, and what lies in the air.
struct Surroundings {
    Colour ambient{0.3f, 0.3f, 0.35f};
    /// What comes from below, as a part of `ambient`.
    Colour ground{0.6f, 0.55f, 0.5f};

    /// Fog: its alpha says how much it hides at most. By the distance from the camera, and below a
    /// height, where it gets thick over `fogDepth` units.
    Colour fog{0, 0, 0, 0};
    float fogStart = 50, fogEnd = 200;
    float fogHeight = -1000, fogDepth = 10;
};

/// What is in force now; anybody may change it.
Surroundings& surroundings();

/// Puts the surroundings of a scene in force when it comes alive.
class SceneSurroundings : public Component {
public:
    Surroundings look;

protected:
    void joinWorld() override;
};
