/*
 * Puts its object at the world position that cam gives for the target's place on the screen, plus
 * an offset, and lets the backdrop follow each such move.
 */
#include "game/ui/menu/copy_2d_pos.h"

#include "engine/render/camera.h"

COMPONENT(Copy2DPos, Component, FIELDS(target, cam, posOffset, blackout) CALLS(DoClose))

void Copy2DPos::SetTarget(const Ref<SceneObject>& element) {
    target = element;
    follow();
}

void Copy2DPos::follow() {
    if (!target || !cam) return;
    object().setPosition(cam->screenToWorld(target->position()) + posOffset);
    object().setLocalRotation(target->localRotation());
    UpdateBlackout();
}

void Copy2DPos::UpdateBlackout() {
    constexpr float magnified = 1.1f, distance = 2, size = 2.15f;
    if (!blackout) return;
    const float scale = object().localScale().x;
    blackout->setOn(scale >= magnified);
    // Distance and size grow with the object: at scale 1.5 the backdrop lies 3 units off and has a
    // scale of 3.225.
    blackout->setLocalPosition(object().localPosition() + axis::forward * (distance * scale));
    blackout->setLocalScale(Vec3(size * scale));
}

void Copy2DPos::DoClose() {
    object().setOn(false);
    if (blackout) blackout->setOn(false);
}
