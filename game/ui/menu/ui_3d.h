#pragma once
#include "engine/engine.h"
#include "engine/render/texture.h"

class Camera;
class Copy2DPos;
class Image;

/// Things in front of a menu page: the camera beside this component draws them into a picture as
/// large as the screen, which an image of the interface shows.
class Ui3D : public Component {
public:
    static inline Ref<Ui3D> instance;

    Ref<Image> showTexture;
    Texture rTexture;
    float unitsPerMetre = 100;  // of the interface, on every screen
    bool debugOn = false;       // set by a developer: shows or hides it once

    static void Show(bool show);
    /// A copy of the thing that stays where an element of the interface is.
    static Copy2DPos* Place(const Ref<SceneObject>& thing, const Ref<SceneObject>& element);

    void onCreate() override { instance = this; }
    void onStart() override;
    void onFrame() override;

private:
    void makeTexture();
    void show();
    Ref<Camera> camera;
    bool isShown = false;
};
