/*
 * Passes its fields to the fog shader at each draw, but stays out of use until something sets
 * inUse.
 */
#include "game/input_camera/picture/fog.h"

COMPONENT(Fog, ImageEffect, FIELDS(color, voidColor, texture, startDist, maxDist, rotationValue))

Fog::Fog() {
    early = true;
    inUse = false;
}

void Fog::draw(Camera&, const Texture& from, const Texture& to) {
    // Shared by all Fog objects, so the distances and colours are set again before each draw.
    static Material look = Material::make("fog");
    if (texture) look.set("_NoiseTex", texture);
    look.set("_StartDist", startDist);
    look.set("_Max", maxDist);
    look.set("_YMulti", rotationValue);
    look.set("_FogColor", color);
    look.set("_VoidColor", voidColor);
    drawThrough(look, from, to);
}
