/*
 * Moves three kinds of decoration by their own accumulated values. DoorLine and SoulSphere work by
 * frame time, while DragSoul goes along its chain once a step, with no time factor in dragValue.
 */
#include "game/effects/veilgate/soul_effects.h"

#include "engine/render/drawable.h"

COMPONENT(DoorLine, Component,
          FIELDS(delay, appearTime, scale, extraScale, extraScaleSpeed, xSpeed))
COMPONENT(DragSoul, Component, FIELDS(draggers, dragValue))
COMPONENT(SoulSphere, Component, FIELDS(rotateAxis, rotateSpeed, oscSpeed, oscAmount, baseDissolve))

void DoorLine::onStart() {
    newAngle = toEuler(object().localRotation());
    object().setLocalScale(Vec3(0));
}

void DoorLine::onFrame() {
    constexpr float turning = 0.25f, swelling = 0.5f;  // a second
    const float passed = Clock::frameTime();
    if (delay > 0) {
        delay -= passed;
        return;
    }
    newAngle.z -= passed * xSpeed * turning;
    object().setLocalRotation(fromEuler(newAngle));
    scaleTween += passed / appearTime;
    // The appearance stops at 1, but extraScale grows from the first shown frame on without a
    // limit: at speed 1 it goes from 1 to 2 in two seconds.
    object().setLocalScale(scale * extraScale * clamp01(scaleTween));
    extraScale += passed * swelling * extraScaleSpeed;
}

void DragSoul::onStep() {
    constexpr float apart = 0.75f;  // of a piece's size
    // The head is never moved here. Going from front to back lets each piece follow the new place
    // of the one before. An empty entry splits the chain, as the piece behind it has nothing to
    // follow.
    for (std::size_t i = 1; i < draggers.size(); ++i) {
        if (!draggers[i] || !draggers[i - 1]) continue;
        const Vec3 before = draggers[i - 1]->position();
        const float longest = draggers[i]->localScale().x * apart;
        Vec3 place = blend(draggers[i]->position(), before, dragValue);
        // A piece of size 2 may trail by 1.5: from 4 away, a dragValue of 0.5 brings it to 2, and
        // this line to 1.5.
        if (distance(place, before) > longest) place = before + unit(place - before) * longest;
        draggers[i]->setPosition(place);
    }
}

void SoulSphere::onStart() { need(*this, mRend); }

void SoulSphere::onFrame() {
    timer += Clock::frameTime() * oscSpeed;
    angle = repeat(angle + Clock::frameTime() * rotateSpeed, 360);
    // A base of 0.3 with an oscAmount of 0.1 moves between 0.2 and 0.4.
    mRend->properties.set("_DissolveAmount", baseDissolve + std::sin(timer) * oscAmount);
    object().setLocalRotation(turnAbout(rotateAxis, angle));
}
