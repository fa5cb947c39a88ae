/*
 * Moves things in and on water: foam drifts and thins, splash rings rise in turn, floating bodies
 * lose their spin, and shaders learn the player's place. The components work independently of one
 * another. Most of the state is in BigSplasher, where onStep starts the rings one by one and
 * onFrame ages and scales those begun.
 */
#include "game/effects/water/water_motion.h"

#include <array>

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/core/looks.h"
#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/player_global.h"

COMPONENT(FoamControl, Component, FIELDS(xSpeed, ySpeed, power) CALLS(TurnOn, TurnOff))
COMPONENT(WaterRimControl, Component,
          FIELDS(waterRimMat, overallSpeedMultiplier, speed1, speed2, offset1, offset2))
COMPONENT(BigSplasher, Component,
          FIELDS(rings, speed, curve, width, height, randomHeightRange, randomTimerRange)
              CALLS(Play, Stop))
COMPONENT(BouyMover, Component)
COMPONENT(InteractionHolder, Component)

// --- FoamControl

void FoamControl::onStart() {
    need(*this, surface);
    offset = {looks().value(), looks().value()};
}

void FoamControl::onFrame() {
    // Wrapped at 1, where the pattern repeats, so the offset stays small however long the scene
    // runs.
    offset.x = repeat(offset.x + Clock::frameTime() * xSpeed, 1);
    offset.y = repeat(offset.y + Clock::frameTime() * ySpeed, 1);
    surface->properties.set("_SliceGuideOffset", offset);
    surface->properties.set("_Power", std::min(power, 1.0f));
}

// Lowers power, so the foam thins while this is called each step.
void FoamControl::TurnOn() { power = std::max(power - Clock::stepTime, 0.0f); }

void FoamControl::TurnOff() {
    constexpr float faster = 5, most = 1.1f;
    // May pass 1, though the shader gets no more than 1. From 1.1, TurnOn needs a tenth of a
    // second before the foam begins to thin.
    power = std::min(power + faster * Clock::stepTime, most);
}

// --- BigSplasher

void BigSplasher::onStart() {
    constexpr float beforeFirst = -0.5f;
    lives.resize(rings.size());
    // At speed 1 this holds the first ring back half a second after Play. Until then its tween
    // stands still, so onStep starts no other ring either.
    if (!lives.empty()) lives[0].tween = beforeFirst;
    for (SceneObject& ring : living(rings)) ring.setLocalScale(Vec3(0));
}

void BigSplasher::Play() { playing = started = true; }

/// The next ring begins when the latest one has come far enough.
void BigSplasher::onStep() {
    if (cap + 1 >= lives.size()) return;
    const float gap = 1 / float(lives.size());
    if (lives[cap].tween <= gap) return;
    const float late = looks().range(-randomTimerRange, randomTimerRange);
    // The overshoot is passed on, so the spacing doesn't depend on the step. With five rings the
    // gap is 0.2: if the latest is at 0.23, the next starts at 0.03, give or take its random
    // shift.
    lives[cap + 1] = {lives[cap].tween - gap + late, looks().range(0.8f, 1.2f)};
    ++cap;
}

void BigSplasher::onFrame() {
    if (!started || lives.empty()) return;
    for (std::size_t i = 0; i <= cap; ++i) {
        Ring& ring = lives[i];
        ring.tween += Clock::frameTime() * speed;
        // A ring past its end starts over, flat if Stop was called. It keeps its turn while flat,
        // so after another Play it rises again in order.
        if (ring.tween > 1)
            ring = {0, playing ? looks().range(1 - randomHeightRange, 1 + randomHeightRange) : 0};
        const float wide = ring.yScaler > 0 ? ring.tween * width : 0;  // else a flat ring is left
        if (rings[i])
            rings[i]->setLocalScale({wide, curve(ring.tween) * height * ring.yScaler, wide});
    }
}

// --- What floats

void BouyMover::onStart() {
    need(*this, body);
    auto* anim = object().getInChildren<Animator>();
    if (!anim) return;
    anim->setFloat("offset", looks().value());
    anim->setFloat("offset2", looks().range(0.1f, 1.1f));
}

void BouyMover::onStep() {
    constexpr float kept = 0.9f;  // of its turn, each step
    // After ten steps about 35 percent of the turning is left.
    body->setAngularVelocity(body->angularVelocity() * kept);
}

void InteractionHolder::onFrame() {
    constexpr float waist = 2;
    static const ValueName places = "_Positions", count = "_PositionArray";
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!player) return;
    std::array<Vec4, 100> positions{};  // as many as the shaders read
    positions[0] = Vec4(player->object().position() + axis::up * waist, 0);
    // Despite the names, "_PositionArray" takes the number of places and "_Positions" the places
    // themselves. onDisable sets that same number to 0, so the last place isn't left counted.
    shaderWide::set(places, positions);
    shaderWide::set(count, 1);
}

void InteractionHolder::onDisable() { shaderWide::set("_PositionArray", 0); }
