/*
 * Moves the gunman around the player and works his arms on two clocks. onStep picks his way,
 * backing off inside orbitDistance and circling outside it, and then lets updateShots bring out an
 * arm or go on with the reload. onLateFrame grows the arms that are out, and the bullet leaves
 * from there. The two halves meet in armStates and in two counters: armIndex falls when an arm
 * comes out, ammo when it fires.
 */
#include "game/enemies/shooters/ai_gunslinger.h"

#include "engine/physics/physics.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/globals.h"
#include "game/core/spawn_part.h"
#include "game/enemies/accessories/generic_laser_sight.h"

COMPONENT(AI_Gunslinger, AI_Wanderer,
          FIELDS(orbitDistance, bulletTemplate, reloadTime, arms, toleranceDistance, maxAmmo,
                 tracking) CALLS(startBurst, startReload, endReload, endShot))

void AI_Gunslinger::onStart() {
    AI_Wanderer::onStart();
    need(*this, control, hunter);
    maxSpeed = control->maxSpeed;
    if (arms.size() > mostArms) {
        logError(path(), " has more arms than he can use: ", arms.size());
        arms.resize(mostArms);
    }
    // Both counters are cut to the number of arms, since armIndex - 1 is a place in armStates:
    // four arms and a maxAmmo of 6 begin with 4.
    ammo = armIndex = maxAmmo = std::min(maxAmmo, int(arms.size()));
    for (std::size_t i = 0; i < arms.size(); ++i)
        if (arms[i]) armStates[i].laser = arms[i]->getInChildren<GenericLaserSight>(true);
    endReload();
}

Vec3 AI_Gunslinger::lastSeenPlayer() const { return hunter->GetLastKnownPlayerPosition(); }

void AI_Gunslinger::onStep() {
    if (!PlayerGlobal::instance || !IsAlive()) return;
    if (DistanceToPoint(lastSeenPlayer()) < orbitDistance)
        runAway();
    else
        circle();
    updateShots();
}

// --- His way

void AI_Gunslinger::runAway() {
    const Vec3 here = object().position(), player = lastSeenPlayer();
    // The point on the circle around the player that lies on his own side: with the player at 0,
    // himself at 5 and an orbitDistance of 12, he runs to 12. During a detour the old target has
    // to stay, or he would turn back to the blocked way.
    if (!otherRunDestination) targetRunPoint = player - unit(player - here) * orbitDistance;
    if (!pathfinder->CanSeePoint(targetRunPoint)) {
        otherRunDestination = true;
        logInfo("FIND NEW RUN TARGET");
        targetRunPoint = findRunTarget();
    }
    if (distance(here, targetRunPoint) < toleranceDistance) otherRunDestination = false;
    pathfinder->MoveToPoint(targetRunPoint, toleranceDistance);
}

/// Straight away, or as little beside it as possible.
Vec3 AI_Gunslinger::findRunTarget() const {
    constexpr float widest = 160, step = 20;
    const Vec3 here = object().position(), eyes = here + eyeLine;
    const Vec3 away = unit(here - lastSeenPlayer());
    if (!Globals::instance) return here;
    for (float angle = 0; angle <= widest; angle += step)
        for (const float side : {-angle, angle}) {
            const Vec3 way = turnAbout(axis::up, side) * away;
            if (!physics::ray(eyes, way, orbitDistance, Globals::instance->solidLayers))
                return eyes + way * orbitDistance;
        }
    // Nothing is free up to 160 degrees on both sides. Since he is already here, runAway ends the
    // detour at once and tries the straight way again on the next step.
    return here;
}

void AI_Gunslinger::circle() {
    constexpr float ahead = 3, nearTarget = 1;
    const Vec3 here = object().position();
    const Vec3 aside = turnAbout(axis::up, 90) * unit(here - lastSeenPlayer());
    pathfinder->MoveToPoint(here + ahead * aside, nearTarget);
}

// --- His shots

void AI_Gunslinger::startBurst() {
    burstMulti = -1;
    timePerShot = 0.2f;
    shotCount = 3;
    shotType = ShotType::Burst;
}

void AI_Gunslinger::endShot() {
    shotType = ShotType::None;
    timePerShot = 1;
}

void AI_Gunslinger::startReload() {
    constexpr float pace = 0.2f;
    isReloading = true;
    control->maxSpeed = pace * maxSpeed;
    endShot();
}

void AI_Gunslinger::endReload() {
    constexpr int enoughForBurst = 5;
    isReloading = false;
    control->maxSpeed = maxSpeed;
    if (armIndex >= enoughForBurst) startBurst();
}

void AI_Gunslinger::updateShots() {
    if (shootTimer > 0) {
        countDown(shootTimer, Clock::stepTime);
        return;
    }
    if (isReloading) {
        ++ammo;
        ++armIndex;
        shootTimer = reloadTime;
        if (ammo >= maxAmmo) endReload();
        return;
    }
    const bool seesPlayer = pathfinder->CanSeePoint(lastSeenPlayer());
    // armIndex may be 0 while ammo is not: the last arms are out but haven't fired. As long as he
    // sees the player he then just waits for them, and the reload begins at ammo 0.
    if (ammo > 0 && armIndex > 0 && seesPlayer) {
        prepareShot();
        // The third shot ends the burst before the timer is set, so a whole second follows it
        // instead of 0.2.
        if (shotType == ShotType::Burst && --shotCount <= 0) endShot();
        shootTimer = timePerShot;
    } else if (ammo == 0 || (!seesPlayer && ammo < maxAmmo)) {
        startReload();
    }
}

void AI_Gunslinger::prepareShot() {
    constexpr float fan = 30, scatter = 10;  // degrees
    Arm& arm = armStates[std::size_t(--armIndex)];
    arm.prep = true;
    arm.startAngle = headingToPlayer();
    if (shotType == ShotType::Burst) {
        // The three shots of a burst go to -30, 0 and 30 degrees from the player.
        arm.angleOffset = burstMulti++ * fan;
        logInfo("SHOOT OFFSET: ", arm.angleOffset);
    } else {
        arm.angleOffset = chance().range(-scatter, scatter);
    }
}

// --- His arms

void AI_Gunslinger::onLateFrame() {
    if (!PlayerGlobal::instance) return;
    for (std::size_t i = 0; i < arms.size(); ++i)
        if (arms[i]) moveArm(armStates[i], *arms[i]);
}

void AI_Gunslinger::moveArm(Arm& arm, SceneObject& gun) {
    constexpr float growth = 10, firesAt = 6, thinnest = 0.01f;
    const float target = tracking ? headingToPlayer() : arm.startAngle;
    gun.setRotation(turnAbout(axis::up, target + arm.angleOffset + 180));
    if (arm.laser) arm.laser->object().setOn(arm.prep);
    if (arm.prep) {
        arm.scale += growth * Clock::frameTime();
        if (arm.scale >= firesAt) {
            arm.prep = false;
            fire(-gun.forward());
        }
    } else if (arm.scale > 0) {
        arm.scale -= growth * Clock::frameTime();
    }
    // The scale runs on to 6 but shows as 1 at most: the arm is fully out after 0.1 seconds, aims
    // for another 0.5 and fires. On the way back it stays long until the scale falls below 1.
    gun.setLocalScale({1, 1, std::clamp(arm.scale, thinnest, 1.0f)});
}

void AI_Gunslinger::fire(Vec3 way) {
    constexpr float height = 2, ahead = 2;
    --ammo;
    sound("GunslingerFire");
    if (Bullet* bullet =
            spawnPart<Bullet>(bulletTemplate, object().position() + axis::up * height + way * ahead,
                              turnAbout(axis::up, heading(way))))
        bullet->Shoot(way, 1);
}
