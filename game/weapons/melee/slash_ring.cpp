/*
 * Shows the traces of a blow by advancing a progress value in each frame and handing it to the
 * material. The ring is made to be triggered again and again: it sets itself up at first use, and
 * each Trigger() restarts the progress and picks the side. The line serves a single cut and
 * destroys its object when the progress reaches 1.
 */
#include "game/weapons/melee/slash_ring.h"

#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "game/actors/player_global.h"

COMPONENT(SlashRing, Component,
          FIELDS(swingTime, tweenCurve, turnOffFlip, flipForceValue, startValue))
COMPONENT(SlashLine, Component, FIELDS(cutTime, spawnSpeed, forceRotationInfluence))

// --- SlashRing

void SlashRing::initialise() {
    // SetColor() and Trigger() also come here, as they may be called before onStart(). A second
    // run would read a scale that Trigger() has already changed, and so multiply it again.
    if (std::exchange(initialised, true)) return;
    need(*this, renderer);
    lightSource = object().getInChildren<Light>();
    globalScale = object().localScale().x;
    if (turnOffFlip) flipper = flipForceValue;
    Hide();
}

void SlashRing::Hide() {
    value = 1;
    renderer->properties.set("_Cutoff", 1.0f);
}

void SlashRing::SetColor(Colour c) {
    initialise();
    renderer->properties.set("_Color", c);
    if (lightSource) lightSource->colour = c;
}

void SlashRing::Trigger(float s) {
    initialise();
    lightOn = true;
    value = startValue;
    renderer->properties.set("_Cutoff", value);
    const float scale = globalScale * s;
    // A negative x mirrors the arc, which makes the swing run the other way.
    object().setLocalScale({flipper ? scale : -scale, scale, scale});
    // With turnOffFlip the forced side returns after each swing, so a side given by SetDirection()
    // lasts for one Trigger().
    flipper = turnOffFlip ? flipForceValue : !flipper;
}

void SlashRing::onFrame() {
    value += Clock::frameTime() / swingTime;
    renderer->properties.set("_Cutoff", tweenCurve(value));
    if (!lightOn || !lightSource) return;
    // The light fades evenly, to half after 0.15 seconds of a 0.3 second swing. At 1 it is
    // switched off once and then left alone until the next Trigger().
    lightSource->intensity = std::max(0.0f, 1 - value);
    lightOn = value < 1;
    lightSource->setEnabled(lightOn);
}

// --- SlashLine

void SlashLine::onCreate() {
    need(*this, mesh);
    mesh->properties.set("_SliceAmount2", scale);
    mesh->properties.set("_SliceAmount", 0.0f);
    if (forceRotationInfluence > 0) turnToCamera();
}

void SlashLine::turnToCamera() {
    constexpr float ahead = 0.1f;
    constexpr float fromBehind = 315, fromAhead = 135;  // yaws
    const Camera* camera = PlayerGlobal::GetCamera();
    if (!camera) return;
    const Vec3 way = unit(flat(object().position() - camera->object().position()));
    // A line seen along its own right axis is turned the most: by half of the way to the goal with
    // an influence of 0.5. Seen along its forward axis it keeps its yaw.
    const float share = clamp01(std::abs(glm::dot(way, object().right())) * forceRotationInfluence);
    Vec3 angles = object().eulerAngles();
    const float goal = glm::dot(way, object().forward()) > ahead ? fromBehind : fromAhead;
    angles.y += share * angleDifference(angles.y, goal);
    object().setRotation(fromEuler(angles));
}

void SlashLine::onFrame() {
    scale = blend(scale, 1.0f, Clock::frameTime() * spawnSpeed);
    cutValue += Clock::frameTime() / cutTime;
    mesh->properties.set("_SliceAmount2", scale);
    // The progress starts at -0.3, so with a cutTime of 0.5 the line stays uncut for 0.15 seconds
    // and is gone after 0.65.
    mesh->properties.set("_SliceAmount", std::max(0.0f, cutValue));
    if (cutValue >= 1) object().destroy();
}
