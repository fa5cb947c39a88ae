/*
 * Two states drive the crawler: Jump covers the waiting and the drop, Idle the crawling. `onStep`
 * leaves Jump only when `timer` has run out and the clip has reported its drop complete, and
 * leaves Idle when `timer` is over and the ground is gone. Nothing here moves it forward; `crawl`
 * measures how far it has been carried and sets the next spike, which then grows and shrinks by
 * itself on frame time.
 */
#include "game/enemies/crawlers/ai_slug_hands.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/movement/ground_sensor.h"

COMPONENT(AI_SlugHands, AI_Brain,
          FIELDS(trailPrefab, maxDist, delay, holdsFor) CALLS(Anim_DropComplete))
COMPONENT(SlugSpike, Component, FIELDS(maxTime, shakePower, shakeFrequency, delay))

// --- AI_SlugHands

void AI_SlugHands::onStart() {
    AI_Brain::onStart();
    need(*this, mesh, anim, body, groundSensor);
    timer = delay;
    spawnPos = object().position();
    mesh->setEnabled(false);
    setBool("drop", false);
    anim->setEnabled(false);
    SetState(AIState::Jump);
    // No drop clip comes before the first round, so only `delay` holds back `emerge`.
    dropFinished = true;
}

void AI_SlugHands::onStep() {
    countDown(timer, Clock::stepTime);
    body->setVelocity(flat(body->velocity()));  // what it touches must not lift it
    if (state == AIState::Jump) {
        if (timer <= 0 && dropFinished) emerge();
    } else if (state == AIState::Idle) {
        timer > 0 || groundSensor->IsOnGround() ? crawl() : drop();
    }
}

/// A little way back, so that it has room to begin.
void AI_SlugHands::emerge() {
    dropFinished = false;
    // With `maxDist` 2 it starts 1 behind `spawnPos`, and the first spike comes after 2 units of
    // crawling. Each round begins at this same place.
    object().setPosition(spawnPos - object().forward() * maxDist * 0.5f);
    oldPos = object().position();
    mesh->setEnabled(true);
    anim->setEnabled(true);
    trigger("climb");
    timer = holdsFor;
    SetState(AIState::Idle);
}

void AI_SlugHands::crawl() {
    const Vec3 here = object().position();
    if (distance(here, oldPos) < maxDist) return;
    spawn(trailPrefab, here + object().forward());
    oldPos = here;
}

void AI_SlugHands::drop() {
    constexpr float untilNext = 2;
    trigger("drop");
    setBool("climb", false);
    timer = untilNext;
    SetState(AIState::Jump);
}

// --- SlugSpike

void SlugSpike::onStart() {
    constexpr float lean = 20;
    const auto some = [] { return chance().range(-lean, lean); };
    object().setLocalScale(Vec3(0));
    rScale = chance().range(1.0f, 2.0f);
    object().setRotation(fromEuler({some(), chance().range(0.0f, 360.0f), some()}));
}

void SlugSpike::onFrame() {
    if (delay > 0) {
        countDown(delay, Clock::frameTime());
        return;
    }
    // `timer` runs while it grows too, so `maxTime` counts from the first growth, not from full
    // height.
    timer < maxTime ? grow() : shrink();
    tremble();
    object().setLocalScale(scale + axis::up * shake);
}

void SlugSpike::grow() {
    constexpr float speed = 5;
    const float more = speed * Clock::frameTime();
    timer += Clock::frameTime();
    if (scale.y < rScale) scale.y += more;
    if (scale.x < 1) scale.x = scale.z = scale.x + more;
}

void SlugSpike::shrink() {
    constexpr float speed = 2, lowest = 0.1f, thinsFrom = 0.5f;
    if (scale.y > lowest) scale.y -= speed * Clock::frameTime();
    // From height 2 it sinks to 0.5 in about 0.75 seconds; only then does the width go, at 1 a
    // second, until the object is removed.
    if (scale.y > thinsFrom) return;
    scale.x = scale.z = std::max(0.0f, scale.x - Clock::frameTime());
    if (scale.x <= 0) object().destroy();
}

void SlugSpike::tremble() {
    if (shakeTimer <= 0) {
        shake = chance().range(0.0f, shakePower);
        shakeTimer += shakeFrequency;
    }
    shakeTimer -= Clock::frameTime();
}
