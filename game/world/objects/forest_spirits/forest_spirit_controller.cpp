/*
 * Keeps one list of all the spirits and one of those in the line, whose order is the order of
 * dancing. Spirits enter both by themselves; from here they are given goals, frights and their
 * switching on and off. While there is a player, each step records his trail before the line is
 * led along it, and then looks for a slash. Culling by the camera's distance comes last and needs
 * no player.
 */
#include "game/world/objects/forest_spirits/forest_spirit_controller.h"

#include "engine/core/living.h"
#include "game/actors/player_global.h"
#include "game/input_camera/camera/camera_movement_control.h"
#include "game/platform/achievement_control.h"
#include "game/world/objects/forest_spirits/forest_spirit.h"

COMPONENT(ForestSpiritController, Component, FIELDS(nodeRange, congaNodeDist) CALLS(FearAll))

void ForestSpiritController::onStart() {
    PlayerGlobal::did.join(this, [this](PlayerDeed deed) {
        if (deed == PlayerDeed::gotHit) FearAll();
    });
}

void ForestSpiritController::AddSpirit(ForestSpirit& spirit) { mainList.emplace_back(&spirit); }

void ForestSpiritController::RemoveSpirit(const ForestSpirit& spirit) {
    std::erase(mainList, &spirit);
    RemoveConga(spirit);
}

void ForestSpiritController::AddConga(ForestSpirit& spirit) {
    constexpr std::size_t longLine = 9;
    // Nothing here looks for duplicates: the spirit changes its state right after this call and so
    // does not ask again while it dances.
    congaList.emplace_back(&spirit);
    if (congaList.size() > longLine) AchievementControl::UnlockAchievement("ach_conga");
}

void ForestSpiritController::RemoveConga(const ForestSpirit& spirit) {
    std::erase(congaList, &spirit);
}

void ForestSpiritController::FearAll() {
    logInfo("FEAR ALL");
    for (ForestSpirit& spirit : living(mainList))
        if (!spirit.interactable) spirit.GetFearedInstant();
}

void ForestSpiritController::onStep() {
    if (PlayerGlobal::instance) {
        trackPlayer();
        if (slashTimer > 0)
            countDown(slashTimer, Clock::stepTime);
        else
            leadConga();
        scare();
    }
    cull();
}

void ForestSpiritController::trackPlayer() {
    constexpr std::size_t longest = 100;
    const Vec3 place = PlayerGlobal::instance->object().position();
    // A point is added only when he is more than nodeRange from the last one, so standing still
    // does not fill the trail. An empty trail takes its first point at once.
    if (!trackedPointList.empty() && distance(place, lastQueued) <= nodeRange) return;
    trackedPointList.push_back(lastQueued = place);
    if (trackedPointList.size() > longest) trackedPointList.erase(trackedPointList.begin());
}

Vec3 ForestSpiritController::placeOnTrail(float back) const {
    if (trackedPointList.size() < 2) return PlayerGlobal::instance->object().position();
    // Goes from the newest point to older ones, using up the distance. With points 2 units apart,
    // 3 back uses up the first stretch and ends halfway along the second; beyond the trail's end
    // it is the oldest point.
    for (std::size_t i = trackedPointList.size() - 1; i > 0; --i) {
        const Vec3 from = trackedPointList[i], to = trackedPointList[i - 1];
        const float way = distance(from, to);
        // Two equal points give a stretch of length 0, by which it must not divide.
        if (back <= way) return way > 0 ? blend(from, to, back / way) : from;
        back -= way;
    }
    return trackedPointList.front();
}

/// Who is close to the player keeps his distance; the others follow his way, one behind the other.
void ForestSpiritController::leadConga() {
    constexpr float close = 4, arm = 3;
    const Vec3 player = PlayerGlobal::instance->object().position();
    float back = -1;
    for (ForestSpirit& spirit : living(congaList)) {
        const Vec3 way = spirit.object().position() - player;
        if (length(way) < close) {
            spirit.MoveTo(player + unit(way) * arm, true);
        } else {
            // With a distance of 1.5 the followers stand 0.5, 2 and 3.5 back. Those close to the
            // player take no place on the trail, so they leave no gap in it.
            back += congaNodeDist;
            spirit.MoveTo(placeOnTrail(std::max(back, 0.0f)), true);
        }
    }
}

void ForestSpiritController::scare() {
    constexpr float pause = 4;
    if (congaList.empty() || !PlayerGlobal::instance->IsSlashing()) return;
    // The line is emptied before anyone is frightened, so the loop runs over a list of its own. A
    // slash during the pause frightens nobody but starts the four seconds again, in which the line
    // is not led.
    if (slashTimer <= 0)
        for (ForestSpirit& spirit : living(std::exchange(congaList, {}))) spirit.GetFeared();
    slashTimer = pause;
}

void ForestSpiritController::cull() {
    constexpr float usualRange = 70;
    if (!CameraMovementControl::instance) return;
    const Vec3 camera = CameraMovementControl::instance->object().position();
    // It runs over a copy, so the loop holds even if switching a spirit changes the list. Those
    // switched off stay in mainList, or they could not be switched on again.
    for (ForestSpirit& spirit : living(std::vector(mainList))) {
        const float range = spirit.cullRange > 0 ? spirit.cullRange : usualRange;
        const bool isNear = distance(spirit.object().position(), camera) < range;
        if (isNear == spirit.object().isOn()) continue;
        spirit.object().setOn(isNear);
        // A spirit that is off takes no steps, so it could not leave the line by itself.
        if (!isNear) RemoveConga(spirit);
    }
}
