/*
 * Blurs the picture in two rounds, each across and then upwards, on targets a third of its size.
 * SetSize also decides whether the effect runs at all.
 */
#include "game/input_camera/picture/background_blur.h"

COMPONENT(BackgroundBlur, ImageEffect)

void BackgroundBlur::onEnable() {
    instance = this;
    inUse = false;
}

void BackgroundBlur::SetSize(float size) {
    if (!instance) return;
    instance->size = size;
    instance->inUse = size > 0;
}

void BackgroundBlur::draw(Camera&, const Texture& from, const Texture& to) {
    constexpr int smaller = 3;
    const int width = std::max(from.width() / smaller, 1);
    const int height = std::max(from.height() / smaller, 1);
    // Targets and materials are made only when the size doesn't fit: a picture of 1920 by 1080
    // needs 640 by 360.
    if (first.width() != width || first.height() != height) {
        first = Texture::makeTarget(width, height);
        second = Texture::makeTarget(width, height);
        across = Material::make("blur");
        upwards = Material::make("blur");
    }
    across.set("_Step", Vec2(size / float(width), 0));
    upwards.set("_Step", Vec2(0, size / float(height)));
    drawThrough(across, from, first);
    drawThrough(upwards, first, second);
    drawThrough(across, second, first);
    drawThrough(upwards, first, to);
}
