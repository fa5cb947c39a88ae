/*
 * Lets a platform drop, tumble and darken, and puts it back. begin has to come first: it stores
 * the pose from which step measures the depth and to which undo returns.
 */
#include "game/world/objects/platforms/platform_fall.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/world/objects/platforms/carry.h"

RECORD(PlatformFall, FIELDS(minFallDistance, maxFallDistance))

void PlatformFall::begin(SceneObject& platform) {
    start = {platform.position(), platform.rotation()};
    tumble = chance().onSphere();
    speed = 0;
}

void PlatformFall::step(SceneObject& platform) {
    constexpr float turning = 25;  // degrees a second
    // Gravity points down, so its y is negative and speed grows as a positive number, which is
    // then taken off the height.
    speed -= physics::gravity().y * Clock::stepTime;
    const Vec3 place = platform.position() - axis::up * speed * Clock::stepTime;
    const Quat rotation = platform.rotation() * turnAbout(tumble, turning * Clock::stepTime);
    if (Body* body = platform.get<Body>()) body->moveTo(place, rotation);
    darken(platform, start.position.y - place.y);
}

bool PlatformFall::canReturn(const SceneObject& platform) const {
    const auto* box = platform.get<BoxCollider>();
    return !box || !wouldEnclose(*box, start);
}

void PlatformFall::undo(SceneObject& platform) {
    platform.setPose(start.position, start.rotation);
    darken(platform, 0);
}

void PlatformFall::darken(SceneObject& platform, float depth) const {
    // With distances of 2 and 10, the light is full down to a depth of 2, half at 7 and gone from
    // 12 on.
    const float light = 1 - clamp01((depth - minFallDistance) / maxFallDistance);
    for (MeshRenderer* mesh : platform.getAllInChildren<MeshRenderer>())
        mesh->properties.set("_Color", Colour(light, light, light));
}
