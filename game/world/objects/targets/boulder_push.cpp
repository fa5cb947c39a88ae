#include "game/world/objects/targets/boulder_push.h"

#include "engine/physics/body.h"
#include "game/actors/player_global.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/water/water_locks.h"

COMPONENT(BoulderPush, ButtonTarget, FIELDS(wind, hasBeenPushed))

namespace {
constexpr float rockTime = 0.8f;
}

void BoulderPush::onStart() {
    body = object().get<Body>();
    rest = object().rotation();
}

void BoulderPush::Trigger() {
    ButtonTarget::Trigger();
    if (isMovable()) return rollOff();
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    const Vec3 away = player ? object().position() - player->object().position() : -axis::forward;
    axisOfPush = glm::cross(axis::up, unit(flat(away)));
    rocking = rockTime;
    SoundEngine::Event("BoulderRocks", &object());
}

bool BoulderPush::isMovable() const {
    return !wind || (wind->active && wind->object().isOnInScene());
}

void BoulderPush::rollOff() {
    rocking = 0;
    hasBeenPushed = true;
    if (body) body->isKinematic = false;
    SoundEngine::Event("BoulderRolls", &object());
}

void BoulderPush::onFrame() {
    if (rocking <= 0) return;
    const bool isLeaning = rocking > rockTime / 2;
    if (isLeaning && isMovable()) return rollOff();
    const bool liesStill = countDown(rocking, Clock::frameTime());
    rock(rocking / rockTime);
    if (liesStill) Reset();
}

void BoulderPush::rock(float share) {
    constexpr float farthest = 9;  // degrees
    object().setRotation(
        turnAbout(axisOfPush, farthest * std::sin(std::numbers::pi_v<float> * share)) * rest);
}
