/*
 * The giant turns the calls to raise and slam into a share from 0 to 1 and hands it to the arm's
 * target as a height. The target follows the player sideways only while that height is above 0,
 * and so strikes where it last hovered.
 */
#include "game/world/objects/forest_spirits/forest_spirit_boss.h"

#include "engine/animation/ik.h"
#include "game/actors/player_global.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ForestSpiritBoss, Component, FIELDS(leftArm) CALLS(raiseFist, slamFist))
COMPONENT(ArmIKTarget, Component, FIELDS(root, minDist, maxDist, limitLeft))

void ForestSpiritBoss::onStart() {
    need(*this, leftArm);
    if (leftArm->target) leftTarget = leftArm->target->get<ArmIKTarget>();
}

void ForestSpiritBoss::slamFist() {
    // Raising has to stop here, or its blend would pull against the slam on each frame.
    raiseFistLeft = false;
    slamFistLeft = true;
}

void ForestSpiritBoss::onFrame() {
    constexpr float raiseSpeed = 3, slamSpeed = 8, reach = 14;
    if (raiseFistLeft)
        leftPoundPercent = blend(leftPoundPercent, 1, Clock::frameTime() * raiseSpeed);
    if (slamFistLeft) {
        // The fall is even, an eighth of a second from fully raised, while the rise slows towards
        // the top.
        leftPoundPercent -= Clock::frameTime() * slamSpeed;
        if (leftPoundPercent <= 0) {
            leftPoundPercent = 0;
            slamFistLeft = false;
            ScreenShake::ShakeXY(2, 10, 8, 0, &object());
        }
    }
    if (leftTarget) leftTarget->height = leftPoundPercent * reach;
}

void ArmIKTarget::onFrame() {
    constexpr float speed = 5;  // a share of the way a second
    if (!root) return;
    const Vec3 shoulder = root->position();
    Vec3 place = object().position() - shoulder;
    if (height > 0 && PlayerGlobal::instance) {
        Vec3 way = PlayerGlobal::instance->object().position() - shoulder;
        const float away = length(way);
        if (away >= minDist)
            way = unit(way) * (minDist + std::min((away - minDist) / (maxDist - minDist), 1.0f));
        place = blend(place, way, Clock::frameTime() * speed);
    }
    // Height and side are set after the blend, so they hold at once and are not smoothed. At rest
    // the target stays one unit above the shoulder's height.
    place.y = height + 1;
    place.x = limitLeft ? std::min(place.x, 0.0f) : std::max(place.x, 0.0f);
    object().setPosition(shoulder + place);
}
