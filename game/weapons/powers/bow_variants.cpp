/*
 * Bow powers that replace or extend steps of _ArrowPower's cycle of drawing, holding and shooting.
 * One creates its whole volley at the moment of the shot, another adds side arrows while the bow
 * is held and keeps them in a list until they are shot or cancelled. The linked shot hands itself
 * to its arrow, which calls back on impact, and compares two timers every frame. The laser sight
 * leaves the shot alone and redraws its line each step from the current charge and aim.
 */
#include "game/weapons/powers/bow_variants.h"

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/line_renderer.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/fov_zoom.h"
#include "game/weapons/powers/arrow_variants.h"

COMPONENT(ArrowShotgun, _ArrowPower, FIELDS(maxArrows, spreadAngle))
COMPONENT(ArrowSpreadShot, _ArrowPower, FIELDS(maxArrows, spreadAngle, arrowOffset))
COMPONENT(ArrowLinkedShot, _ArrowPower)
COMPONENT(LaserSight, _ArrowPower)

// --- ArrowShotgun

void ArrowShotgun::shootArrow() {
    charge = 1;
    logInfo("Shoot shotgun: ", charge);
    SoundEngine::Event("ArrowRelease", &object());
    // Called once before the loop, so the volley costs the same however many arrows it has.
    useCharge();
    logInfo("Shooting spread of: ", maxArrows);
    for (int i = 0; i < maxArrows; ++i) {
        const Ref<ArrowBullet> arrow = makeArrow();
        // Gives up the rest of the volley; arrows already shot fly on, and the charge stays spent.
        if (!arrow) return;
        arrow->object().setParent(nullptr);
        // The first arrow goes exactly where the player aims and is the one that is tracked. The
        // others are turned by a random angle about each of the three axes.
        if (i == 0) {
            arrow->Shoot(direction, 1);
            track(*arrow);
            continue;
        }
        const auto some = [this] { return chance().range(-spreadAngle, spreadAngle); };
        arrow->Shoot(fromEuler({some(), some(), some()}) * direction, 1);
    }
}

// --- ArrowSpreadShot

void ArrowSpreadShot::Held() {  // instead of the base's: it asks for no charge
    constexpr float aimingTrack = 6, cameraDistance = 8, narrower = 0.2f, untilWide = 0.1f;
    trackLerpSpeed(aimingTrack);
    // A charge of zero marks the first step of a draw, so the middle arrow has to be made before
    // the charge grows below.
    if (charge <= 0) spawnArrow();
    updateHeldSpread();
    const float lean = cameraCurve(charge);
    leanCamera(lean, cameraDistance);
    if (FovZoom::instance) FovZoom::instance->ZoomTemp(lean * narrower, untilWide);
    charge += Clock::stepTime / (timeForFullCharge * chargeTimeModifier);
    if (charge <= 1) return;
    charge = 1;
    // The middle arrow's flag stands for the whole fan, so the effect starts once although the
    // charge is reset to 1 on each further step.
    if (!arrowInstance || arrowInstance->fullyCharged) return;
    arrowInstance->FullyCharged("ArrowFullyCharged");
    for (const SideArrow& one : arrows)
        if (one.arrow) one.arrow->FullyCharged("ArrowFullyCharged");
    logInfo("Set fully cahrged: ", arrows.size());
}

void ArrowSpreadShot::spawnArrow() {
    SoundEngine::Event("ArrowCharge", &object());
    leftHandTransform = nullptr;  // they stay where they appear
    arrows.clear();
    arrowInstance = makeArrow();
    if (arrowInstance) arrowInstance->object().setPosition(object().position() + arrowOffset);
}

void ArrowSpreadShot::updateHeldSpread() {
    // How far the charge has come from the threshold (0) to full (1). Below the threshold it is
    // negative, so no side arrow appears.
    const float share = (charge - minChargeThreshHold) / (1 - minChargeThreshHold);
    // With maxArrows 5, a share of 0.25 asks for one arrow and brings the first pair; at 0.5 the
    // two suffice, and at 0.75 three are asked for and the second pair comes.
    if (int(arrows.size()) >= int(share * float(maxArrows - 1))) return;
    spawnSpreadArrow();
    spawnSpreadArrow();
}

void ArrowSpreadShot::spawnSpreadArrow() {
    if (int(arrows.size()) >= maxArrows - 1) return;
    logInfo("Spawn extra arrow");
    // The list's size picks the place in the fan. With 8 degrees, the arrows get 8, -8, 16 and -16
    // in turn.
    const int pair = int(arrows.size()) / 2 + 1;
    const float side = arrows.size() % 2 == 0 ? 1 : -1;
    const float angle = side * spreadAngle * float(pair);
    const Ref<ArrowBullet> arrow = makeArrow();
    if (!arrow) return;
    const Quat turn = turnAbout(axis::up, angle);
    arrow->object().setPose(object().position() + arrowOffset, turn * object().rotation());
    arrow->object().setLocalPosition(turn * arrow->object().localPosition());
    arrows.push_back({arrow, angle});
}

void ArrowSpreadShot::shootArrow() {
    constexpr float least = 0.5f;
    // Read before the base shoots, so that nothing the base does to the charge or the instance can
    // change the answer.
    const bool fires = arrowInstance && charge >= minChargeThreshHold;
    _ArrowPower::shootArrow();
    // The side arrows below fly with at least half power: a charge of 0.3 counts as 0.5.
    if (fires) charge = std::max(charge, least);
    // The list is emptied before the loop, so the next draw starts without old arrows.
    for (const SideArrow& one : std::exchange(arrows, {})) {
        if (!one.arrow) continue;
        one.arrow->object().setParent(nullptr);
        one.arrow->Shoot(turnAbout(axis::up, one.angle) * direction, charge);
    }
}

void ArrowSpreadShot::Cancel() {
    _ArrowPower::Cancel();
    for (const SideArrow& one : std::exchange(arrows, {}))
        if (one.arrow) one.arrow->object().destroy();
}

// --- ArrowLinkedShot

namespace {
constexpr float recently = 0.3f;  // seconds
}

void ArrowLinkedShot::Impact() { impactTimer = recently; }

void ArrowLinkedShot::spawnArrow() {
    _ArrowPower::spawnArrow();
    spawnTimer = recently;
}

void ArrowLinkedShot::shootArrow() {
    // The arrow must know its power before the base shoots it, or an early impact would go
    // unreported.
    if (LinkedArrow* arrow = arrowInstance ? arrowInstance->object().get<LinkedArrow>() : nullptr)
        arrow->SetMaster(this);
    _ArrowPower::shootArrow();
}

void ArrowLinkedShot::onFrame() {
    _ArrowPower::onFrame();
    // Both timers must be running, so the order doesn't matter: a hit shortly before the draw
    // counts as much as one shortly after it. The check precedes the countdown, so a time just set
    // isn't shortened first.
    if (impactTimer > 0 && spawnTimer > 0) chainShot();
    countDown(impactTimer, Clock::frameTime());
    countDown(spawnTimer, Clock::frameTime());
}

void ArrowLinkedShot::chainShot() {
    logInfo("CHAINED SHOT - impactTimer: ", impactTimer, " spawnTimer: ", spawnTimer);
    // Clearing both lets one pair of hit and draw charge one arrow; the next needs a new pair.
    impactTimer = spawnTimer = 0;
    charge = 1;
    if (arrowInstance) arrowInstance->FullyCharged("ArrowFullyCharged");
}

// --- LaserSight

void LaserSight::onStart() {
    _ArrowPower::onStart();
    lines = object().getInChildren<LineRenderer>();
}

void LaserSight::onStep() {
    constexpr int mostReflections = 5;
    constexpr float reach = 100, endsAt = 30;
    if (!lines || !leftHandTransform) return;
    lines->setEnabled(charge > 0);
    if (charge <= 0) return;
    Vec3 way = -object().forward(), from = leftHandTransform->position() + way;
    lines->points = {leftHandTransform->position()};
    // Each bumper hit turns the ray and starts the next one there; anything else ends the line.
    // Five rays give at most six points, counting the hand.
    for (int i = 0; i < mostReflections; ++i) {
        const auto hit = physics::ray(from, way, reach, layers::seen(), physics::Triggers::ignore);
        if (hit) lines->points.push_back(hit->point);
        if (!hit || hit->collider->object().tag != "Bumper") break;
        from = hit->point;
        way = glm::reflect(way, hit->normal);
    }
    // The first ray met nothing, so the line gets an end 30 units out. If a later ray misses, the
    // line ends at the last bumper instead.
    if (lines->points.size() == 1)
        lines->points.push_back(leftHandTransform->position() + way * endsAt);
}
