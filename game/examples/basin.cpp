/*
 * Keeps two counts: entering raises both, leaving lowers only the first.
 */
#include "game/examples/basin.h"

COMPONENT(Basin, Component, FIELDS(inside, caught))

void Basin::onTriggerEnter(Collider&) {
    ++inside;
    ++caught;
}

void Basin::onTriggerExit(Collider&) { --inside; }
