/*
 * Steers two kinds of laser mount. The tracker works in steps: its two keys decide whether it
 * turns toward the player or back to its rest angle, and it switches the laser's object on when a
 * chase begins. The rotator sets its speed from the share of unlocked switches each frame, until
 * End() marks it finished and onFrame() only slows it down.
 */
#include "game/world/objects/traps/laser_mounts.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/world/objects/traps/trap_laser.h"

COMPONENT(LaserTracker, Component, FIELDS(laser, startKey, endKey, lerpSpeed))
COMPONENT(RotatorLaser, Rotator, FIELDS(linkedSwitches, maxSpeed) CALLS(End))

// --- LaserTracker

void LaserTracker::Reset() {
    active = false;
    if (laser) laser->object().setOn(false);
}

void LaserTracker::onStep() {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    const bool isEnded = endKey && endKey->IsUnlocked();
    if (isEnded && active) Reset();
    if (!isEnded && startKey && startKey->IsUnlocked())
        track(player->object());
    else
        turnTo(rest);
    // Health is compared with the value noted at switch-on. Noted at 4 and healed to 6, a hit that
    // leaves 5 changes nothing, while one that leaves 3 resets. If the start key still holds, the
    // next step notes the 3 and switches the laser on again.
    if (active && player->GetHealth() < pStartHealth) Reset();
}

void LaserTracker::track(const SceneObject& player) {
    if (!active) {
        active = true;
        pStartHealth = PlayerGlobal::instance->GetHealth();
        if (laser) laser->object().setOn(true);
    }
    turnTo(heading(player.position() - object().position()));
}

void LaserTracker::turnTo(float heading) {
    // With 0.1 and a target that stands still, a gap of 100 degrees shrinks to 90, then to 81.
    angle = blendAngle(angle, heading, lerpSpeed);
    object().setRotation(turnAbout(axis::up, angle));
}

// --- RotatorLaser

void RotatorLaser::onStart() {
    Rotator::onStart();
    key = object().get<BaseKey>();
    for (TrapLaser* one : object().getAllInChildren<TrapLaser>()) lasers.push_back(one);
    if (!key || !key->IsUnlocked(true)) return;
    finished = true;
    // startSpeed and tween are still 0, so onFrame() keeps a ring that was solved before at rest.
    speed = 0;
    for (const Ref<TrapLaser>& one : lasers) one->object().setOn(false);
}

void RotatorLaser::End() {
    logInfo("Turn off laser rotator");
    finished = true;
    tween = 1;
    // The slow-down scales this value by tween: from 90 degrees a second it is down to 45 after
    // half of the three seconds.
    startSpeed = speed;
    for (TrapLaser& one : living(lasers)) {
        one.StopTrap();
        one.object().setOn(false);
    }
    if (key) key->Unlock();
}

float RotatorLaser::shareUnlocked() const {
    const auto isUnlocked = [](const Ref<BaseKey>& one) { return one && one->IsUnlocked(); };
    const auto count = std::count_if(linkedSwitches.begin(), linkedSwitches.end(), isUnlocked);
    // Without switches the share is 0, which avoids 0/0 and keeps such a ring from ending by
    // itself. An empty reference counts as a locked switch.
    return linkedSwitches.empty() ? 0 : float(count) / float(linkedSwitches.size());
}

void RotatorLaser::onFrame() {
    constexpr float timeToRest = 3;
    Rotator::onFrame();
    if (finished) {
        countDown(tween, Clock::frameTime() / timeToRest);
        speed = startSpeed * tween;
        return;
    }
    const float share = shareUnlocked();
    speed = share * maxSpeed;
    // The exact comparison holds, since a count divided by itself gives exactly 1.
    if (share == 1) End();
}
