/*
 * Keeps one scene object at the place of another, frame by frame.
 */
#include "game/weapons/powers/hookshot_post.h"

COMPONENT(HookshotPost, Damageable, FIELDS(offset, flagPost, flagTrackPoint))

void HookshotPost::onFrame() {
    if (flagPost && flagTrackPoint) flagPost->setPosition(flagTrackPoint->position());
}
