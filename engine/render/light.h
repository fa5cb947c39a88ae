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
    float shadowNearPlane = 0.2f;  // without effect: the map covers all casters
    int shadowResolution = 2048;

    /// Texture that the sun's light is multiplied with; repeats every `cookieSize` units.
    Texture cookie;
    float cookieSize = 10;

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
ENUM_NAMES(Light::Kind, "sun", "point", "spot")

/// Ambient light and fog.
struct Surroundings {
    Colour ambient{0.3f, 0.3f, 0.35f};
    /// Ambient light from below, times `ambient`.
    Colour ground{0.6f, 0.55f, 0.5f};

    /// Fog: its alpha says how much it hides at most. By the distance from the camera, and below a
    /// height, where it gets thick over `fogDepth` units.
    Colour fog{0, 0, 0, 0};
    float fogStart = 50, fogEnd = 200;
    float fogHeight = -1000, fogDepth = 10;
};

/// The current ones; anybody may change them.
Surroundings& surroundings();

/// Applies a scene's surroundings when it is activated.
class SceneSurroundings : public Component {
public:
    Surroundings look;

protected:
    void joinWorld() override;
};
