/*
 * Three effects that draw the picture through materials: two set a single value on theirs first,
 * the third goes by way of a half-size target.
 */
#include "game/input_camera/picture/picture_effects.h"

#include "engine/render/screen.h"

COMPONENT(Grayscale, ImageEffect, FIELDS(blend))
COMPONENT(RenderDepth, ImageEffect, FIELDS(depthLevel))
COMPONENT(BlackVoidRenderEffect, ImageEffect, FIELDS(mat, blurMaterial))

void Grayscale::draw(Camera&, const Texture& from, const Texture& to) {
    // Shared by all Grayscale objects, hence set again at each draw.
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
    if (!rTex) rTex = Texture::makeTarget(screen::width() / 2, screen::height() / 2);
    // This has to come first: the blurred copy is laid over what is in `to`.
    ImageEffect::draw(camera, from, to);
    drawThrough(mat, from, rTex);
    drawThrough(blurMaterial, rTex, to);
}
