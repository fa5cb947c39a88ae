/*
 * Moves its body along a cosine, which slows it at both ends.
 */
#include "game/examples/lift.h"

#include "engine/physics/body.h"

COMPONENT(Lift, Component, FIELDS(way, time))

void Lift::onStart() {
    need(*this, body);
    start = object().position();
}

void Lift::onStep() {
    const float turn = Clock::time(time) / time * glm::radians(360.0f);
    // With a time of 8 the factor is 0 at the start, 0.5 after 2 seconds, 1 after 4 and 0 again
    // after 8.
    body->moveTo(start + way * (0.5f - 0.5f * std::cos(turn)));
}
