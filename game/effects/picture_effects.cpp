/*
 * Draws whole pictures through materials, and renders or places cameras. Grayscale and RenderDepth
 * each keep one static material for all their instances, so every draw sets the value anew before
 * it is used. DepthScan renders when Scan is called, while CameraMirror follows the rig's camera
 * frame by frame.
 */
#include "game/effects/picture_effects.h"

#include "engine/render/screen.h"
#include "game/input_camera/camera/camera_movement_control.h"

COMPONENT(Grayscale, ImageEffect, FIELDS(blend))
COMPONENT(RenderDepth, ImageEffect, FIELDS(depthLevel))
COMPONENT(BlackVoidRenderEffect, ImageEffect, FIELDS(mat, blurMaterial))
COMPONENT(DepthScan, Component, FIELDS(size) CALLS(Scan))
COMPONENT(CameraMirror, Component)

void Grayscale::draw(Camera&, const Texture& from, const Texture& to) {
    static Material grey = Material::make("grayscale");
    grey.set("_Blend", blend);
    drawThrough(grey, from, to);
}

void RenderDepth::draw(Camera&, const Texture& from, const Texture& to) {
    static Material depth = Material::make("depth");
    depth.set("_DepthLevel", depthLevel);
    drawThrough(depth, from, to);
}

void BlackVoidRenderEffect::draw(Camera& camera, const Texture& from, const Texture& to) {
    // Made at the first draw and kept: a screen of 1920 by 1080 gives 960 by 540.
    if (!rTex) rTex = Texture::makeTarget(screen::width() / 2, screen::height() / 2);
    ImageEffect::draw(camera, from, to);
    drawThrough(mat, from, rTex);
    drawThrough(blurMaterial, rTex, to);
}

void DepthScan::Scan() {
    auto* camera = object().getInChildren<Camera>(true);
    if (!camera) return;
    if (!texture) texture = Texture::makeTarget(size, size);
    camera->target = texture;
    camera->render();
    // The camera is left without a target, whatever it had before the scan.
    camera->target = {};
}

void CameraMirror::onStart() {
    if (const auto* rig = CameraMovementControl::instance.get())
        masterCamera = rig->object().getInChildren<Camera>();
}

void CameraMirror::onFrame() {
    if (!masterCamera) return;
    const SceneObject& master = masterCamera->object();
    const Vec3 angles = master.eulerAngles();
    // Mirrors at the plane y = 0: a camera at height 5 with pitch 20 gives height -5 and pitch
    // -20.
    object().setPose(master.position() * Vec3(1, -1, 1),
                     fromEuler({-angles.x, angles.y, angles.z}));
}
