/*
 * Moves him through the portal and lets his hand fetch the health bar. A journey opens the portal,
 * sinks him, carries him below the floor to another point, lifts him and closes the portal, with
 * the timer measuring the stages of fixed length. The bar is fetched in two stages of a second
 * each, which share grabTimer and startGrabPos; taking it sets hasBar, for which the fight waits.
 */
#include "engine/ui/rectangle.h"
#include "game/bosses/lord_of_walls/boss_weapon_hp_bar.h"
#include "game/bosses/lord_of_walls/lord_of_walls.h"
#include "game/bosses/lord_of_walls/portal_mover.h"

// How the lord of walls gets out of his arena: through his portal, and onto the player's display.

namespace {

constexpr float depth = 5;  // to which he sinks
constexpr Vec3 openPortal{5, 5, 15};

}  // namespace

// --- The portal

void LordOfWalls::chooseTeleportPoint() {
    const std::size_t last = teleportIndex, count = teleportPoints.size();
    // With a single point there is no other index to draw, and the loop would never end.
    if (count < 2) return;
    while (teleportIndex == last) teleportIndex = std::size_t(chance().range(0, int(count)));
}

/// Down, along below the floor while enemies come out, and up again.
void LordOfWalls::travel() {
    // Sinking, lying below and rising use the same depth, so their positions meet without a jump.
    // At a timer of 0.4 he has sunk 3 of the 5 units, and on the way up he is still 2 below.
    constexpr float betweenEnemies = 1.5f;
    const Vec3 down = -axis::up * depth;
    switch (state) {
        case AIState::Teleport:
            portal->object().setLocalScale(openPortal * (1 - timer));
            if (timer <= 0) SetState(AIState::TeleportOut);
            return;
        case AIState::TeleportOut:
            object().setPosition(teleportStartPos + down * (1 - timer));
            if (timer > 0) return;
            if (teleportIndex < teleportPoints.size() && teleportPoints[teleportIndex])
                portal->MoveToLocation(teleportPoints[teleportIndex]->position());
            SetState(InsideWall);
            return;
        case InsideWall:
            object().setPosition(portal->object().position() + down);
            // A stuck portal ends the journey as an arrival does, or he would stay below for good.
            if (!portal->IsMoving() || portal->IsStuck()) {
                SetState(AIState::TeleportIn);
            } else if (timer <= 0) {
                timer = betweenEnemies;
                spawnEnemy();
            }
            return;
        case AIState::TeleportIn:
            object().setPosition(portal->object().position() + down * timer);
            if (timer <= 0) SetState(AIState::TeleportEnd);
            return;
        case AIState::TeleportEnd:
            portal->object().setLocalScale(openPortal * timer);
            if (timer <= 0) SetState(AIState::DecideAttack);
            return;
        default: return;
    }
}

/// In the end it is always open.
void LordOfWalls::roamPortal() {
    constexpr float size = 5, near = 4, betweenEnemies = 2;
    SceneObject& place = portal->object();
    place.setLocalScale(blend(place.localScale(), Vec3(size), Clock::stepTime));
    if (teleportIndex < teleportPoints.size() && teleportPoints[teleportIndex]) {
        const Vec3 goal = teleportPoints[teleportIndex]->position();
        distance(place.position(), goal) < near ? chooseTeleportPoint()
                                                : portal->MoveToLocation(goal);
    }
    // The timer starts at 0, so the first enemy comes on the second step.
    if (spawnTimer >= 0) {
        spawnTimer -= Clock::stepTime;
        return;
    }
    spawnTimer = betweenEnemies;
    spawnEnemy();
}

void LordOfWalls::spawnEnemy() { eSpawner->SpawnEnemyAt(0, portal->object().position()); }

// --- His health bar: a hand takes it off the display, and he wields it

void LordOfWalls::startGrabbingBar() {
    logInfo("START GRABBING BAR");
    startGrabPos = uiGrabHand->position();
    grabTimer = 0;
    grabbingBar = true;
    SetState(AIState::GrabSword);
}

// barGrip reads the bar's instance unchecked, so both stages need the test here. In the frame that
// ends the reach, the pull begins at once.
void LordOfWalls::onLateFrame() {
    if (!UIBossHealthBar::instance) return;
    if (grabbingBar) reachForBar(Clock::frameTime());
    if (pullingBar) pullBar(Clock::frameTime());
}

// An offset of 0.5 on a bar 8 units long lies 4 units to the right of its middle. Without a
// rectangle the width counts as 1.
Vec3 LordOfWalls::barGrip() const {
    const SceneObject& bar = UIBossHealthBar::instance->object();
    const Rectangle* size = bar.get<Rectangle>();
    const float length = (size ? size->width() : 1) * bar.worldScale().x;
    return bar.position() + bar.right() * grabOffset * length;
}

void LordOfWalls::reachForBar(float time) {
    constexpr float arrives = 0.9f;
    grabTimer += time;
    if (grabTimer > arrives) uiGrabHand->setLayer("UI");  // from now on it is drawn over the level
    const Vec3 target = barGrip() + axis::up * grabOffsetYCurve(grabTimer);
    uiGrabHand->setPosition(blend(startGrabPos, target, grabCurve(grabTimer)));
    if (grabTimer < 1) return;
    grabTimer = 0;
    UIBossHealthBar::instance->object().setLocalRotation(fromEuler({0, 0, 1}));
    grabbingBar = false;
    pullingBar = true;
    startGrabPos = uiGrabHand->position();
}

void LordOfWalls::pullBar(float time) {
    constexpr float isHis = 0.78f;
    timer = 1;  // he waits for it
    grabTimer += time;
    pullingBar = grabTimer < 1;
    // The start itself drifts toward the grip, which can move as the bar turns, so that the hand
    // keeps hold of it.
    startGrabPos = blend(startGrabPos, barGrip(), grabCurve(grabTimer));
    uiGrabHand->setPosition(blend(startGrabPos, object().position(), pullCurve(grabTimer)));
    if (grabTimer < isHis)
        UIBossHealthBar::instance->object().setLocalRotation(
            fromEuler({0, 90 * pullRotateCurve(grabTimer), 2}));
    else
        takeBar();
}

void LordOfWalls::takeBar() {
    // pullBar calls this on each frame from 0.78 to the end of the pull; only the first call may
    // act.
    if (std::exchange(hasBar, true)) return;
    uiGrabHand->setLayer("Default");
    hpBarWeapon->object().setOn(true);
    hpBarWeapon->ForcePercent(GetHealthPercent());
    hideBossHealth();
}
