#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"
#include "engine/render/screen_effects.h"

/// Shows the camera's picture through a material. Those that derive from it do so for a while, in
/// real time, with a power that changes.
class PostProcessCam : public ImageEffect {
public:
    Material postProcessMaterial;

    void draw(Camera& camera, const Texture& from, const Texture& to) override;

protected:
    void setPower(float power) { postProcessMaterial.set("_Power", power); }
};

/// The same under a name of its own, for materials that mask parts of the picture.
class PostProcessCam_Stencil : public PostProcessCam {};

/// The flash when something big explodes.
class PostProcessCam_Explode : public PostProcessCam {
public:
    static inline Ref<PostProcessCam_Explode> instance;

    Curve falloff;                 // its power, from the end of the flash back to its start
    float timer = 0, maxTime = 0;  // seconds

    /// Nothing when the player's settings forbid it.
    static void Explode(float t);
    static bool IsActive() { return instance && instance->timer > 0; }

    void onEnable() override;
    void onFrame() override;
};

/// The picture comes apart while something is wrong with the world.
class PostProcessCam_Glitch : public PostProcessCam {
public:
    static inline Ref<PostProcessCam_Glitch> instance;

    void StartGlitch();
    void StopGlitch() { inUse = false; }

    void onEnable() override;
    void onFrame() override;

private:
    float tween = 0;
};
