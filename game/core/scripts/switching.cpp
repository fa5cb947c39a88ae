/*
 * Destroys an object once its seconds have run out, and enables a list of drawables as soon as
 * their component is created.
 */
#include "game/core/scripts/switching.h"

#include "engine/core/living.h"
#include "engine/render/drawable.h"

COMPONENT(TimedDelete, Component, FIELDS(timer))
COMPONENT(ActivateOnPlay, Component, FIELDS(scripts))

void TimedDelete::onFrame() {
    timer -= Clock::frameTime();
    if (timer <= 0) object().destroy();
}

void ActivateOnPlay::onCreate() {
    for (Drawable& one : living(scripts)) one.setEnabled(true);
}
