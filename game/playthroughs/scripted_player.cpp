/*
 * Turns goals in the world into stick and button input, and waits frame by frame while the game
 * answers. A direction comes from wayTo, which follows a stored path, and goes to steer, which
 * translates it into what the camera sees as up and right. Waiting goes through frame, which pause
 * repeats; there a death ends the running routine, and healing and the watch on foes get their
 * turn. The ground tests cast rays to tell floor, water and walls apart.
 */
#include "game/playthroughs/scripted_player.h"

#include <cstdlib>
#include <deque>
#include <stdexcept>

#include "engine/input/scripted_input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "game/playthroughs/foes.h"

namespace scripted {

float number(const Words& words, std::size_t index, float otherwise) {
    // A missing word gives `otherwise`, but a word that is no number gives 0, as strtof does.
    return words.size() > index ? std::strtof(words[index].c_str(), nullptr) : otherwise;
}

Vec3 placeIn(const Words& words) { return {number(words, 0), here().y, number(words, 1)}; }

Vec3 here() { return player().object().position(); }

bool isSeenBy(const Camera& camera) {
    const Vec3 place = camera.worldToView(here() + axis::up);
    return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
}

Routine frame() {
    do co_await nextFrame();
    while (!PlayerGlobal::instance);
    if (!PlayerGlobal::instance->IsAlive()) {
        steer(Vec3(0));
        throw std::runtime_error(text::join("the player died at ", here()));
    }
    if (isHealed) healInTime();  // a heart may also be stolen, without a blow
    foes::watch();
}

void healInTime() {
    if (player().GetHealth() > 1) return;
    player().HealToFull();
    logInfo("Playthrough: the player has all his hearts again");
}

/// As many frames as come nearest to it: who always waits for one more is slow at few frames a second.
Routine pause(float seconds) {
    // At least one frame passes. With frames of 0.25 s, a pause of 0.4 leaves 0.15 after the
    // first, more than half a frame, so a second follows; a pause of 0.35 leaves 0.1 and ends.
    float left = seconds;
    do {
        co_await frame();
        left -= Clock::unscaledFrameTime();
    } while (left > Clock::unscaledFrameTime() / 2);
}

void giveUp(std::string_view why) {
    steer(Vec3(0));
    throw Playthrough::InVain(text::join(why, ' ', here()));
}

void press(std::string_view action) { Playthrough::hands().tap(action); }

/// As seen from the camera, "up" is away from it.
void steer(Vec3 way) {
    const Camera* camera = PlayerGlobal::GetCamera();
    if (!camera) return;
    const Vec3 ahead = unit(flat(camera->object().forward()));
    // Ahead turned by a quarter: looking along (0, 0, 1), right is (1, 0, 0). The length of `way`
    // is kept, so a shorter one pushes the stick less far.
    const Vec3 right{ahead.z, 0, -ahead.x};
    Playthrough::hands().setStick(Stick::left, {dot(way, right), dot(way, ahead)});
}

Vec3 wayTo(Vec3 goal) {
    constexpr float lookEvery = 0.7f, passed = 0.5f;
    // One path is shared by all callers. It is looked for again after 0.7 s of game time, or at
    // once if the goal has moved by more than 1. Each call takes off a whole frame, so call this
    // once a frame.
    static std::deque<Vec3> corners;
    static Vec3 askedFor{0};
    static float untilLook = 0;
    if (distance(goal, askedFor) > 1) untilLook = 0;
    if (untilLook <= 0) {
        untilLook = lookEvery;
        askedFor = goal;
        // A path is dropped unless it ends at least 0.5 nearer to the goal than he stands. With
        // the goal 10 away, one that ends 9.8 from it is cleared and he walks straight; one that
        // ends 3 from it stays.
        navigation::findPath(*PlayerGlobal::instance, here(), goal, [goal](const NavPath& path) {
            corners.assign(path.points.begin(), path.points.end());
            // Over what was no ground when the level began, the last bit is his own.
            if (!corners.empty() &&
                distance(corners.back(), goal) + passed > distance(here(), goal))
                corners.clear();
        });
    }
    untilLook -= Clock::frameTime();
    while (!corners.empty() && length(flat(corners.front() - here())) < passed) corners.pop_front();
    return unit(flat((corners.empty() ? goal : corners.front()) - here()));
}

namespace {

// The ray starts 1 above the place and is 3 long, so it finds a floor from 1 above to 2 below.
std::optional<physics::Hit> below(Vec3 place) {
    constexpr float depth = 2;
    return physics::ray(place + axis::up, -axis::up, 1 + depth);
}

}  // namespace

bool isWater(Vec3 place) {
    const auto hit = below(place);
    return hit && hit->collider->object().layer() == layers::find("Water");
}

bool isGround(Vec3 place) { return below(place) && !isWater(place); }

// `way` must have length 1. Ground is probed only halfway and at the end: for a length of 2, at 1
// and at 2.
bool isFree(Vec3 way, float length) {
    constexpr float knee = 0.7f;
    return isGround(here() + way * length) && isGround(here() + way * length * 0.5f) &&
           !physics::ray(here() + axis::up * knee, way, length,
                         LayerMask::of({"World", "Default"}));
}

}  // namespace scripted
