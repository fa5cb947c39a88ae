#pragma once
#include "engine/render/material.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

class Camera;
class Drawable;

/// A flat surface that mirrors the scene above it, seen from its upper side. Its material has the
/// shader `mirror`.
class PlanarRealtimeReflection : public Component {
public:
    /// Never set: only surfaces with `alwaysOn` or `titleScreen` reflect.
    static inline bool configReflections = false;
    static void SetGameConfigReflections(bool value);

    bool alwaysOn = false, titleScreen = false;
    int m_TextureResolution = 512;  // of the mirror image, each way
    LayerMask m_ReflectLayers = LayerMask::all();
    bool m_DisablePixelLights = true;  // lamps don't light what is mirrored
    float m_clipPlaneOffset = 0.07f;   // what is nearer to the surface isn't mirrored
    int blurReflections = 0;           // times that the image is blurred
    bool m_NormalsFromMesh = false;    // its upper side is that of its mesh's first corner
    // The surface lies as far above the object as that corner, or below.
    bool m_BaseClipOffsetFromMesh = false, m_BaseClipOffsetFromMeshInverted = false;

    /// How strongly it reflects: 0 to 1. Up to 0.01 it doesn't.
    void SetReflectionValue(float v);

    void onStart() override;
    void onDisable() override;
    void onCameraBegin(Camera& camera) override;
    void onCameraEnd(Camera& camera) override;

private:
    bool reflects() const;
    void fitPicture();
    void lookFrom(const Camera& viewer);
    Vec3 upperSide() const;
    float clipOffset() const;
    void blur();

    Ref<Drawable> theRenderer;
    Ref<Camera> mirror;
    Texture blurred;
    bool isEnabled = false;
};

/// Fades a surface's reflection in while the camera touches its colliders or the player is there.
/// Steps only once somebody has switched it on.
class PlanarFader : public Component {
public:
    Ref<PlanarRealtimeReflection> reflectScript;
    float tweenTime = 0.5f;  // seconds
    float tween = 0;

    void playerIsInside() { enterCount = 2; }
    void SetForcedState(bool on);

    void onStart() override;
    void onStep() override;
    void onTriggerStay(Collider& other) override;

private:
    void fade(bool in);
    std::vector<Ref<Collider>> colliders;
    int enterCount = 0;
    bool forcedState = false;
};

/// Lets a surface reflect only while the camera is inside its box.
class ReflectionBounds : public Component {
public:
    Ref<PlanarRealtimeReflection> reflectionScript;

    void ManualChange(bool on);

    void onStep() override;
};
