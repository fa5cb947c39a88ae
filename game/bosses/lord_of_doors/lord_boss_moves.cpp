// How the lord of doors leaps, vanishes and comes back.
#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/render/drawable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/game_node.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/chromatic_pulse.h"
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"
#include "game/bosses/lord_of_doors/lord_boss.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/screen_shake.h"

// --- Leaps

void LodBoss::prepareJump() {
    // Readies everything that jump() reads. The flags and the tween have to be reset here, because
    // jump() changes them and leaves them set when the leap is over.
    constexpr float farthest = 40;
    canAoeSlam = true;
    look(2, 0);
    drop = shotFired = prepJump = false;
    jumpTween = 0;
    timer = 1;
    jumpStart = object().position();
    // One below the start. jump() never puts him lower than jumpStart, so its first step can't be
    // taken for the way down and "drop_slam" waits until he has passed the top.
    lastY = jumpStart.y - 1;
    jumpEnd = GameNode::GrabFurthestPosition(jumpStart, farthest);
    startRot = object().rotation();
    // The direction runs from the landing back to the start, so his forward axis points away from
    // where he goes, as in faceAgainst().
    endRot = lookAlong(unit(jumpStart - jumpEnd));
}

// Runs once a step. jumpTween is the share of jumpTime that has passed, and both curves are read
// at it: with a jumpTime of 2 and steps of 0.02 it grows by 0.01, so he lands after about 100
// steps.
void LodBoss::jump() {
    constexpr int jumpsUntilAway = 3;
    jumpTween += Clock::stepTime / jumpTime;
    Vec3 place = blend(jumpStart, jumpEnd, jumpXZCurve(jumpTween));
    place.y = jumpStart.y + jumpHeight * clamp01(jumpYCurve(jumpTween));
    // The first step that is lower than the one before marks the top. The exchange lets this and
    // the shot below happen once a leap, until prepareJump() clears the flags.
    if (place.y < lastY && !std::exchange(drop, true)) trigger("drop_slam");
    if (jumpTween > 0.5f && !std::exchange(shotFired, true)) fireShooterDoors();
    lastY = place.y;
    object().setPose(place, blend(startRot, endRot, jumpTween));
    movement->AbsorbCurrentAngle();
    if (jumpTween < 1) return;

    land();
    // Landings one and two lead to Idle; the third sets the count back to 0 and sends him away.
    if (++jumpCounter >= jumpsUntilAway) {
        jumpCounter = 0;
        SetState(AIState::TeleportOut);
    } else {
        SetState(AIState::Idle);
    }
}

/// Where it stood last it doesn't appear again.
void LodBoss::spawnShooterDoor() {
    if (shooterDoors.empty()) return;
    const Ref<ShooterDoor> door = shooterDoors[std::size_t(shooterDoorIndex)];
    // The turn passes on before the checks below, so a door that is gone doesn't block the ones
    // after it.
    shooterDoorIndex = (shooterDoorIndex + 1) % int(shooterDoors.size());
    std::vector<SceneObject*> places;
    for (SceneObject& one : living(shooterDoorPositions))
        if (&one != lastShooterPos) places.push_back(&one);
    // With a single living place, a second call in a row ends here, since that place was the last
    // one used.
    if (!door || places.empty()) return;
    SceneObject& place = *places[std::size_t(chance().range(0, int(places.size())))];
    lastShooterPos = &place;
    // Serves the log alone; the place is already chosen.
    if (const auto* picture = PostprocessingControl::instance.get())
        logInfo("camDot: ",
                dot(unit(place.position() - playerPosition()), picture->object().right()));
    door->object().setPose(place.position(), place.rotation());
    door->object().setOn(true);
    // The door only waits here; fireShooterDoors() makes it shoot, halfway through a leap.
    currentShooterDoors.push_back(door);
}

void LodBoss::fireShooterDoors() {
    constexpr float longer = 0.5f;  // seconds for which the next one's pot follows the player
    for (std::size_t i = 0; i < currentShooterDoors.size(); ++i) {
        if (!currentShooterDoors[i]) continue;
        // The first door gets 0 seconds, the second 0.5, the third 1. A door that is gone still
        // uses up its number, so the later ones keep their delay.
        currentShooterDoors[i]->SetTrackingTime(float(i) * longer);
        currentShooterDoors[i]->Shoot();
    }
    currentShooterDoors.clear();
}

// --- Out of sight

void LodBoss::Anim_TeleportOut() {
    teleportStart = object().position();
    // One second of rising. Until this is set rise() does nothing, so the state alone doesn't lift
    // him.
    teleporting = 1;
    visible = false;
    if (!floatingSafePoint) return;
    // comeBack() made the body kinematic when he began to float; it has to be released before he
    // leaves again.
    body->isKinematic = false;
    body->setVelocity(Vec3(0));
}

void LodBoss::onFrame() {
    LodBrain::onFrame();
    if (state == AIState::MegaDash || state == AIState::TeleportOut) rise(Clock::frameTime());
    fade();
}

// The height is built up in teleportStart and written over his position, so nothing else that
// moves him in the meantime counts. In its one second he climbs about 120 units.
void LodBoss::rise(float time) {
    constexpr float speed = 120;
    if (teleporting <= 0) return;
    teleportStart += axis::up * speed * time;
    object().setPosition(teleportStart);
    if (countDown(teleporting, time))
        SetState(state == AIState::MegaDash ? DropOnPlayer : AIState::TeleportIn);
}

/// He gets thin, long and bright.
void LodBoss::fade() {
    constexpr float speed = 2.5f, thinnest = 0.001f;
    static const ValueName glowing = "_Glow";
    const float goal = visible ? 1 : 0;
    // Once the fade is done his scale is left alone, so hitFloor() can set it without being
    // overruled here.
    if (fadeValue == goal) return;
    fadeValue = moveTowards(fadeValue, goal, speed * Clock::frameTime());
    // Halfway, at 0.5, he is half as wide, twice as high and glows with 1; at 0 he is three times
    // as high and glows with 2. The width stops at 0.001 and never becomes zero.
    const float gone = 1 - fadeValue, width = std::max(fadeValue, thinnest);
    object().setLocalScale({width, 1 + 2 * gone, width});
    for (Drawable& one : living(renderers)) one.properties.set(glowing, 2 * gone);
}

// --- And back

void LodBoss::comeBack() {
    // Without a safe point there is no height to come down to, so he gives up the return at once.
    if (!safeTransform) return void(SetState(AIState::Idle));
    const Vec3 here = object().position();
    if (here.y > safeTransform->position().y) {
        // Only his height changes. The last step may carry him a little below the point; if he
        // floats, hover() draws him back to it.
        object().setPose(here - axis::up * dropSpeed * Clock::stepTime, safeTransform->rotation());
        movement->AbsorbCurrentAngle();
    } else if (floatingSafePoint) {
        trigger("teleport_float");
        body->setVelocity(Vec3(0));
        body->isKinematic = true;
        SetState(Hover);
    } else {
        land();
        SetState(AIState::Idle);
    }
}

void LodBoss::hover() {
    constexpr float slowing = 0.94f;  // a step
    // He still sinks with the speed of comeBack(), but it fades: after 50 steps about a twentieth
    // is left. Meanwhile the pull towards the safe point grows, so the fall turns into floating
    // without a jolt.
    dropSpeed *= slowing;
    const Vec3 here = object().position() - axis::up * dropSpeed * Clock::stepTime;
    const Vec3 goal = safeTransform ? safeTransform->position() : here;
    object().setPosition(blend(here, goal, Clock::stepTime * teleportInTween));
    if (teleportInTween < 0.5f) teleportInTween += 0.5f * Clock::stepTime;
    if (timer <= 0) SetState(CallBulls);
}

void LodBoss::callAndReleaseBulls() {
    constexpr float betweenArrivals = 0.25f;  // seconds
    // One timer paces both the arrivals and the releases. A release sets it anew, so with a
    // timeBetweenBulls above 0 no bull arrives in the same step.
    if (fireBulls && timer <= 0) {
        logInfo("Fire bull: ", fireBullIndex, " of ", bullList.size());
        timer = timeBetweenBulls;
        // This is reached one interval after the last bull: with four bulls the fifth turn starts
        // the dash. A bull that is gone uses up its turn in silence.
        if (fireBullIndex >= int(bullList.size())) {
            SetState(AIState::MegaDash);
        } else if (const Ref<Bullknocker>& bull = bullList[std::size_t(fireBullIndex)]) {
            bull->Trigger();
        }
        ++fireBullIndex;
    }
    if (!bullsSpawning || timer > 0) return;
    timer = betweenArrivals;
    callBull();
    bullsSpawning = bullIndex < int(randBullPosList.size());
}

/// A mark on the ground follows the player; where it stops, he comes down.
void LodBoss::dropOnPlayer() {
    constexpr float aboveGround = 0.35f, aiming = 20, height = 250;
    constexpr float slowSpin = 100, fastSpin = 200;  // degrees a second
    const bool isAiming = timer > 0;
    if (isAiming) {
        // While the player is hidden the mark stays where he was last seen.
        if (CanSeePlayer(false))
            slamTargetPos = blend(slamTargetPos, playerPosition() + axis::up * aboveGround,
                                  aiming * Clock::stepTime);
        // He hangs 250 above the mark, so when the timer runs out he is already over the right
        // spot.
        object().setPosition(slamTargetPos + axis::up * height);
    }
    if (slamTarget) {
        const float spin = (isAiming ? slowSpin : fastSpin) * Clock::stepTime,
                    ease = 5 * Clock::stepTime;
        slamTarget->setRotation(turnAbout(axis::up, spin) * slamTarget->rotation());
        slamTarget->setLocalScale(blend(slamTarget->localScale(), Vec3(1), ease));
        slamTarget->setPosition(blend(slamTarget->position(), slamTargetPos, ease));
    }
    if (!isAiming) hitFloor();
}

void LodBoss::hitFloor() {
    constexpr float fall = 100, nearFloor = 0.1f;
    // Runs on the first step of the fall alone. The scale is set back because fade() may have left
    // him thin and long.
    if (!std::exchange(megaSlam, true)) {
        object().setLocalScale(Vec3(1));
        trigger("forceslam");
    }
    const Vec3 here = object().position();
    const float floor = floorRoot ? floorRoot->position().y : slamTargetPos.y;
    if (here.y > floor + nearFloor) {
        // Stops exactly at the floor, however long the step. The landing below follows on the next
        // step, when he is within 0.1 of it.
        object().setPosition({here.x, std::max(here.y - fall * Clock::stepTime, floor), here.z});
        return;
    }
    object().setPosition({here.x, floor, here.z});
    land();
    ScreenShake::ShakeXY(14, 60, 30, 0);
    chromaPulse->Pulse(1, 1.5f, 0.1f, 20);
    if (slamTarget) slamTarget->setOn(false);
    setBool("aoe_slam", false);
    SetState(AIState::Idle);
    // Kept after SetState(), so that nothing set during the change of state replaces these two
    // values.
    canAoeSlam = true;
    timer = 2;
}
