/*
 * Paces the block with one timer: when it runs out, hop() throws the body up and starts a tip, and
 * the landing seen by checkLanding() winds it to a short rest. The throw moves the body, while the
 * quarter turn is shown on the first child alone.
 */
#include "game/bosses/cube/cube_boss.h"

#include "engine/physics/body.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(CubeBoss, _BOSS, FIELDS(target, jumpPower, rotateSpeed))

void CubeBoss::onStart() {
    _BOSS::onStart();
    rotationTransform = object().child(0);
    need(*this, body, rotationTransform);
}

void CubeBoss::onFrame() {
    constexpr float longestWait = 5;  // seconds, when no landing was seen
    timer -= Clock::frameTime();
    if (timer <= 0) {
        timer = longestWait;
        hop();
    }
    checkLanding();
    tip();
}

void CubeBoss::hop() {
    constexpr float speed = 6, quarter = 90;
    // Without a target it hops on the spot, and the yaw of 0 then tips it north.
    const Vec3 way = target ? unit(flat(target->position() - object().position())) : Vec3(0);
    body->setVelocity(axis::up * jumpPower + way * speed);
    sound("CubeHops");
    // Each direction has the quarter that begins at it, clockwise; straight back counts as east.
    const float yaw = std::atan2(way.x, way.z) * 180 / float(M_PI);
    // A way of (0.6, 0, 0.8) has a yaw of about 37 degrees and tips north; (-0.6, 0, 0.8) gives
    // -37 and tips west.
    startJump(yaw >= quarter   ? Direction::East
              : yaw >= 0       ? Direction::North
              : yaw < -quarter ? Direction::South
                               : Direction::West);
}

void CubeBoss::checkLanding() {
    constexpr float falling = -1, rest = 0.4f;
    const float speed = body->velocity().y;
    // Falling arms the check, and the first frame that no longer sinks counts as the landing. The
    // rise after a hop finds it unarmed.
    if (speed < falling) {
        inAir = true;
    } else if (speed >= 0 && std::exchange(inAir, false)) {
        timer = rest;
        sound("CubeLands");
        ScreenShake::ShakeXY(2, 18, 8, 0);
    }
}

void CubeBoss::startJump(Direction dir) {
    jumpRotateTween = 0;
    startRotation = rotationTransform->localRotation();
    // The turn stands on the left, so it goes about the parent's axes however the block already
    // lies.
    switch (dir) {
        case Direction::North: endRotation = turnAbout(axis::right, 90) * startRotation; break;
        case Direction::East: endRotation = turnAbout(axis::forward, -90) * startRotation; break;
        case Direction::South: endRotation = turnAbout(axis::right, -90) * startRotation; break;
        case Direction::West: endRotation = turnAbout(axis::forward, 90) * startRotation; break;
    }
}

void CubeBoss::tip() {
    if (jumpRotateTween >= 1) return;
    jumpRotateTween = std::min(jumpRotateTween + Clock::frameTime() * rotateSpeed, 1.0f);
    rotationTransform->setLocalRotation(blend(startRotation, endRotation, jumpRotateTween));
}
