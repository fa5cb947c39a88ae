#include "game/world/objects/platforms/carry.h"

#include "engine/physics/body.h"

void carryTo(SceneObject& platform, Vec3 place) {
    if (Body* body = platform.get<Body>())
        body->moveTo(place);
    else
        platform.setPosition(place);
}
