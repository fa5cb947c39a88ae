/*
 * Turns the shots that strike a bumper. The same touch can be reported again while it lasts, so
 * both kinds first let go a shot that is already leaving. The plain one mirrors the flight, the
 * specific one picks between two set ways.
 */
#include "game/actors/bumper.h"

#include "engine/physics/collision.h"
#include "game/actors/bullet.h"

COMPONENT(Bumper, Component)
COMPONENT(BumperSpecific, Bumper, FIELDS(direction, spawnPoint, direction2, spawnPoint2))

namespace {

/// On its way again, and still touching.
bool isLeaving(const Bullet& bullet, Vec3 normal) {
    // Flying (1,0,0) against the normal (-1,0,0) gives -1; once mirrored, the shot gives 1.
    return glm::dot(bullet.shootVector, normal) >= 0;
}

}  // namespace

void Bumper::GetHit(Bullet& bullet, const Collision& collision) {
    const ContactPoint& contact = collision.contacts.front();
    GetHit(bullet, contact.point, contact.normal);
}

void Bumper::GetHit(Bullet& bullet, Vec3 p, Vec3 n) {
    if (isLeaving(bullet, n)) return;
    bullet.Reflect(n);
    bullet.object().setPosition(p);
}

void BumperSpecific::GetHit(Bullet& bullet, const Collision& collision) {
    if (isLeaving(bullet, collision.contacts.front().normal)) return;
    const float dot = glm::dot(unit(bullet.shootVector), direction);
    logInfo("DOT: ", dot);
    // A shot at exactly a right angle gives 0 and takes the second way.
    const bool goesAlong = dot > 0;
    bullet.object().setPosition(object().position() + (goesAlong ? spawnPoint : spawnPoint2));
    bullet.ChangeDirection(goesAlong ? direction : direction2, 1);
    logInfo("BUMP");
}
