/*
 * Hands a boulder over to physics: Trigger() marks it as pushed and makes its body, if any,
 * non-kinematic.
 */
#include "game/world/objects/targets/boulder_push.h"

#include "engine/physics/body.h"

COMPONENT(BoulderPush, ButtonTarget, FIELDS(hasBeenPushed))

void BoulderPush::onStart() { body = object().get<Body>(); }

void BoulderPush::Trigger() {
    ButtonTarget::Trigger();
    hasBeenPushed = true;
    if (body) body->isKinematic = false;
}
