/*
 * Goes round a list of stops along paths from the navigation. setOff picks the next stop and asks
 * for a path, onStep strikes off the points that are reached, and steer turns the figure and sets
 * the animator's speed.
 */
#include "game/examples/walker.h"

#include "engine/animation/animator.h"
#include "engine/navigation/navigation.h"
#include "game/core/sound_engine.h"

COMPONENT(Walker, Component, FIELDS(stops, rest, arrivals) CALLS(Step))

void Walker::onStart() {
    need(*this, animator);
    setOff();
}

void Walker::setOff() {
    restLeft = rest;
    if (stops.empty()) return;
    goal = stops[next++ % stops.size()];
    if (!goal) return;
    // The answer comes through a callback that fills the way; until then the figure counts as
    // standing.
    navigation::findPath(*this, object().position(), goal->position(),
                         [this](const NavPath& path) { way = path.points; });
}

void Walker::onStep() {
    constexpr float closeEnough = 0.15f;
    // The rest runs down only while the way is empty. If no path has come by its end, the next
    // stop gets its turn.
    if (way.empty() && (restLeft -= Clock::stepTime) <= 0) setOff();
    // Height is left out, so a point a little above or below the feet can still be reached.
    while (!way.empty() && distance(flat(way.front()), flat(object().position())) < closeEnough) {
        way.erase(way.begin());
        if (way.empty()) ++arrivals;
    }
    steer();
}

/// The clips move the figure: it only has to look where it goes.
void Walker::steer() {
    constexpr float turnSpeed = 400;  // degrees a second
    constexpr float haste = 5;        // from standing to walking in a fifth of a second
    const bool walks = !way.empty();
    // At rest it turns to look the way its stop does.
    const Vec3 ahead = walks ? way.front() - object().position() : goal ? goal->forward() : Vec3(0);
    if (flat(ahead) != Vec3(0))
        object().setRotation(
            turnTowards(object().rotation(), lookAlong(flat(ahead)), turnSpeed * Clock::stepTime));
    animator->setFloat("speed", moveTowards(animator->getFloat("speed"), walks ? 1.0f : 0.0f,
                                            haste * Clock::stepTime));
}

void Walker::Step() { SoundEngine::Event("Step", &object()); }
