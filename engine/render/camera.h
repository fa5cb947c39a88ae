#pragma once
#include <optional>

#include "engine/render/texture.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

/// Looks along its object's forward axis. Every enabled camera draws once a frame, in the order
/// of `order`; those with a target draw into it, before the others.
class Camera : public Component {
public:
    float fieldOfView = 60;  // from the lower to the upper edge, in degrees
    bool orthographic = false;
    float orthographicSize = 5;  // half the height of what it sees
    float nearPlane = 0.3f, farPlane = 1000;

    enum class Clear { colour, depth, nothing };  // the last two draw over what is there
    Clear clear = Clear::colour;
    Colour background{0.1f, 0.1f, 0.12f};
    LayerMask layers = LayerMask::all();
    int order = 0;   // higher ones draw later, over the others
    Texture target;  // none: the screen
    bool effects = true;
    bool pointLights = true;
    bool shadows = true;

    /// Draws at once, also while the camera is switched off. Called while another camera draws, it
    /// draws right after that one; called while it draws itself, it does nothing.
    void render();

    /// x and y in pixels (see screen.h), z the distance along the view.
    Vec3 worldToScreen(Vec3 place) const;
    Vec3 screenToWorld(Vec3 place) const;
    /// From 0 to 1 over the picture.
    Vec3 worldToView(Vec3 place) const;
    Vec3 viewToWorld(Vec3 place) const;
    struct Ray {
        Vec3 start{0}, direction{axis::forward};
    };
    Ray rayThrough(Vec2 screenPlace) const;
    bool sees(const Bounds& box) const;

    /// For mirrors: used instead of the matrices that follow from the object's pose. A mirrored
    /// view reverses the winding of all triangles.
    std::optional<Mat4> ownView, ownProjection;
    bool mirrored = false;
    Mat4 view() const;
    Mat4 projection() const;
    /// Width and height of its picture in pixels.
    Vec2 pictureSize() const;

    /// The level's, or none: the last that fills the screen. Those that only draw over its picture,
    /// as the HUD's does, don't count.
    static Camera* main();

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
ENUM_NAMES(Camera::Clear, "colour", "depth", "nothing")
