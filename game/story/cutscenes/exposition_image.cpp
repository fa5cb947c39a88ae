/*
 * Shows and hides a picture through the dissolve value of its meshes, which is the reverse of
 * fade, and switches the object off when it has gone.
 */
#include "game/story/cutscenes/exposition_image.h"

#include "engine/core/living.h"
#include "engine/render/drawable.h"

COMPONENT(ExpositionImage, Component, FIELDS(fadeInTime, fadeOutTime, fade, fadeIn) CALLS(FadeOut))

void ExpositionImage::onStart() {
    for (Drawable* one : object().getAllInChildren<Drawable>()) meshes.push_back(one);
    apply();
}

void ExpositionImage::onFrame() {
    if (fadeIn) {
        fade = std::min(fade + Clock::frameTime() / fadeInTime, 1.0f);
        fadeIn = fade < 1;
    }
    if (fadeOut && fade > 0) {
        fade = std::max(fade - Clock::frameTime() / fadeOutTime, 0.0f);
        if (fade == 0) object().setOn(false);
    }
    apply();
}

void ExpositionImage::FadeOut() {
    // The way out starts from the present fade: from 0.4, with a fadeOutTime of 1, it takes 0.4
    // seconds.
    fadeIn = false;
    fadeOut = true;
}

void ExpositionImage::apply() {
    static const ValueName dissolve = "_Dissolve";
    for (Drawable& one : living(meshes)) one.properties.set(dissolve, 1 - fade);
}
