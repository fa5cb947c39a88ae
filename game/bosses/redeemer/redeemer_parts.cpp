/*
 * Takes the boss apart for his laser and joins him again. The control switches off the animator
 * and has each part leave its parent; on the way back the parts glide for half a second, and when
 * none is still gliding the control reattaches them and starts the animator again. The thruster
 * stands apart from this and only flickers a flame.
 */
#include "game/bosses/redeemer/redeemer_parts.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/bosses/redeemer/redeemer_laser.h"

COMPONENT(RedeemerPart, Component)
COMPONENT(RedeemerPartControl, Component, FIELDS(targetRoot1, bodyPart, theLaser))
COMPONENT(RedeemerThruster, Component, FIELDS(freq, minSize, maxSize))

// --- RedeemerPart

void RedeemerPart::onStart() { parent = object().parent(); }

void RedeemerPart::SeparateAim() {
    // A second call would record the pose of a part that has already turned, and it would glide
    // back to the wrong place.
    if (std::exchange(splitAim, true)) return;
    object().setParent(nullptr);
    start = {object().position(), object().rotation()};
}

void RedeemerPart::LookAt(Vec3 point) {
    constexpr float turning = 2, bowed = 10;
    const float share = turning * Clock::frameTime();
    const Vec3 angles = object().eulerAngles();
    object().setRotation(
        fromEuler({blendAngle(angles.x, bowed, share),
                   blendAngle(angles.y, heading(point - object().position()), share), angles.z}));
}

void RedeemerPart::RevertToNormal() {
    revertFrom = {object().position(), object().rotation()};
    revertToNormal = 1;
}

void RedeemerPart::onFrame() {
    constexpr float pace = 2;
    if (revertToNormal <= 0) return;
    // Runs from 1 at revertFrom to 0 at start. The last frame may go below 0, so RejoinSplit sets
    // the exact pose afterwards.
    revertToNormal -= pace * Clock::frameTime();
    object().setPose(blend(start.position, revertFrom.position, revertToNormal),
                     blend(start.rotation, revertFrom.rotation, revertToNormal));
}

void RedeemerPart::RejoinSplit() {
    // Ends a glide that is still under way, so onFrame() doesn't move the part after it is
    // attached.
    revertToNormal = 0;
    if (!std::exchange(splitAim, false)) return;
    object().setPose(start.position, start.rotation);
    object().setParent(parent.get());
}

// --- RedeemerPartControl

void RedeemerPartControl::onStart() {
    need(*this, animationController, bodyPart, theLaser);
    for (auto* one : object().getAllInChildren<RedeemerPart>()) partList.push_back(one);
}

void RedeemerPartControl::SeparateAndAim() {
    if (std::exchange(splitAim, true)) return;
    // A running animator would go on posing the parts while they aim.
    animationController->setEnabled(false);
    for (RedeemerPart& part : living(partList)) part.SeparateAim();
}

void RedeemerPartControl::TrackPlayer() { bodyPart->LookAt(theLaser->GetTargetPosition()); }

void RedeemerPartControl::RevertToNormal() {
    // Asking again would begin the glide anew from where the parts are now.
    if (std::exchange(reverting, true)) return;
    for (RedeemerPart& part : living(partList)) part.RevertToNormal();
}

bool RedeemerPartControl::AllReverted() const {
    // A part that is gone counts as reverted, or the rest would wait for it without end.
    return std::all_of(partList.begin(), partList.end(),
                       [](const Ref<RedeemerPart>& part) { return !part || part->IsReverted(); });
}

void RedeemerPartControl::onFrame() {
    // Parts at rest count as reverted too, so `reverting` is what tells a finished glide from
    // none.
    if (reverting && AllReverted()) Rejoin();
}

void RedeemerPartControl::Rejoin() {
    logInfo("REJOIN ALL");
    reverting = splitAim = false;
    for (RedeemerPart& part : living(partList)) part.RejoinSplit();
    animationController->setEnabled(true);
    animationController->play("LaserStop");
}

// --- RedeemerThruster

void RedeemerThruster::onStart() {
    need(*this, mesh);
    for (auto* one : object().getAllInChildren<ParticleSystem>()) particles.push_back(one);
    StopThruster();
}

void RedeemerThruster::StartThruster() {
    active = true;
    for (ParticleSystem& one : living(particles)) one.play();
}

void RedeemerThruster::StopThruster() {
    active = false;
    for (ParticleSystem& one : living(particles)) one.stop();
}

void RedeemerThruster::onStep() {
    constexpr float easing = 0.1f, dying = 5;  // a step; a second
    timer += Clock::stepTime;
    if (timer >= freq) {
        timer = 0;
        mesh->object().setLocalScale(Vec3(mainScale * chance().range(minSize, maxSize)));
    }
    // Lit, it covers a tenth of the gap to 1 each step; put out, it shrinks from full to nothing
    // in 0.2 seconds.
    mainScale =
        active ? blend(mainScale, 1, easing) : std::max(mainScale - dying * Clock::stepTime, 0.0f);
}
