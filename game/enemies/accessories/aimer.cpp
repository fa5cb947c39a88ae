/*
 * Two small helpers that turn things smoothly. One swings its object's yaw so that it faces away
 * from a target; the other measures how its owner moved since the last frame and tilts a set of
 * bones that way, with a strength that builds up and dies down over a second.
 */
#include "game/enemies/accessories/aimer.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"

COMPONENT(Aimer, Component, FIELDS(target))
COMPONENT(MageBones, Component, FIELDS(bones, strength, angleOffset))

void Aimer::onFrame() {
    constexpr float share = 0.1f;  // of the way, a frame
    if (!target && PlayerGlobal::instance) target = &PlayerGlobal::instance->object();
    if (!target) return;
    // Each frame covers a tenth of what is left: 90 degrees off becomes 81, then 72.9.
    angle = blendAngle(angle, heading(object().position() - target->position()), share);
    object().setRotation(turnAbout(axis::up, angle));
}

// Otherwise the first frame would count the distance from the origin as a movement.
void MageBones::onStart() { oldPos = object().position(); }

void MageBones::onLateFrame() {
    const Vec3 direction = object().position() - std::exchange(oldPos, object().position());
    if (direction != Vec3(0)) {
        pointDirection = direction;
        power = std::min(power + Clock::frameTime(), 1.0f);
    } else {
        countDown(power, Clock::frameTime());
    }
    lean();
}

void MageBones::lean() {
    constexpr float speed = 5;
    const Vec3 way = turnAbout(axis::up, angleOffset) * unit(pointDirection);
    // He hasn't moved yet, so there is no direction to lean to.
    if (way == Vec3(0)) return;
    const Quat goal = lookAlong(way, object().up());
    for (SceneObject& bone : living(bones)) {
        // With power at 0 the wanted rotation is the bone's own, so it is left as it is.
        const Quat wanted = blend(bone.rotation(), goal, strength * power);
        bone.setRotation(blend(bone.rotation(), wanted, speed * Clock::frameTime()));
    }
}
