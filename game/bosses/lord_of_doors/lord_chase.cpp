/*
 * Lets the lord of doors float after the player along a path, then drops him into the arena where
 * his fight begins. onStep() works out where he should be and onFrame() moves him there. Nodes on
 * the path call NextNode() as he enters them; the last one ends the chase, and he drifts above the
 * drop point, falls and lands. The flags finishedChase and drop choose the phase, while tween,
 * subLocation and subRotation serve first the alcoves and then the drift. On landing this
 * component wakes his brain and switches itself off.
 */
#include "game/bosses/lord_of_doors/lord_chase.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/boss.h"
#include "game/bosses/lord_of_doors/lord_boss.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LodChase, Component,
          FIELDS(pathPoints, lodDistance, colliders, subPoints, tweenCurve, tweenEndCurve,
                 endDropPoint, movementSpeedModifier, pathNodeIndex, finishedChase)
              CALLS(NextNode, FireFingerGun, Anim_EndLaugh, Anim_EndSpin, Anim_LandSnap))
COMPONENT(LodChaseNode, Component)

void LodChase::onStart() {
    need(*this, bossComponent, anim, lookIk, body);
    const Pose here{object().position(), object().rotation()};
    playerPointOld = here.position;
    baseRot = subRotation = here.rotation;
    health = object().get<Damageable>();
}

void LodChase::onDestroy() {
    // Another chase may have taken the place in its own onStep(), and that one must stay.
    if (instance == this) instance = nullptr;
}

void LodChase::trigger(std::string_view name) { anim->setTrigger(name); }

void LodChase::setBools(std::initializer_list<const char*> names, bool value) {
    for (const char* name : names) anim->setBool(name, value);
}

// --- The path

const SceneObject* LodChase::point(int index) const {
    const bool exists = index >= 0 && index < int(pathPoints.size());
    return exists ? pathPoints[std::size_t(index)].get() : nullptr;
}

/// The point of the present line that is nearest to the source.
Vec3 LodChase::onPath(Vec3 source) const {
    const SceneObject* here = point(pathNodeIndex);
    if (!here) return source;
    // Direction points backwards. With this point at (0, 0, 0) and the next at (10, 0, 0) it is
    // (-1, 0, 0), and a source at (4, 3, 0) gives (4, 0, 0). The result isn't held between the two
    // points.
    return here->position() - direction * dot(here->position() - source, direction);
}

void LodChase::measureSegment() {
    const SceneObject *here = point(pathNodeIndex), *next = point(pathNodeIndex + 1);
    // At the last point there is no next one, so the direction of the last line stays in use.
    if (!end && here && next) direction = unit(here->position() - next->position());
}

void LodChase::NextNode() {
    const int last = int(pathPoints.size()) - 1;
    // Stops at the last point: with five points the index ends at 4, and reaching it sets end. A
    // path of one point or none ends at the first node.
    pathNodeIndex = std::min(pathNodeIndex + 1, std::max(last, 0));
    logInfo("LOD Node: ", pathNodeIndex);
    end = end || pathNodeIndex >= last;
}

void LodChaseNode::onTriggerEnter(Collider& other) {
    auto* lord = other.object().get<LodChase>();
    if (!lord) return;
    lord->NextNode();
    // Counts once; entering it again must not skip a point.
    object().setOn(false);
}

// --- Each step

void LodChase::onStep() {
    instance = this;
    guardSleep(health.get());          // the fight begins where he lands
    bossComponent->setEnabled(false);  // the end of a pause may have woken it
    // The order matters: followPlayer() needs the direction from here and the alcove from
    // findAlcove(), and finish() has to come after both because it overwrites the alcove's place.
    measureSegment();
    measureHeight();
    if (!finishedChase) {
        findAlcove();
        followPlayer();
        if (end) finish();
    } else if (drop) {
        fall();
    }
}

void LodChase::measureHeight() {
    constexpr float deepest = 5;
    if (!Globals::instance) return;
    const auto ground =
        physics::ray(object().position(), -axis::up, deepest, Globals::instance->solidLayers);
    // Follows the distance to the ground slowly, over about a second, and sinks to 0 where there
    // is none within 5. hover() adds it to his goal.
    offset.y = blend(offset.y, ground ? ground->distance : 0, Clock::stepTime);
}

void LodChase::findAlcove() {
    const Vec3 here = object().position();
    hasSubLoc = false;
    // Collider and point belong together by index; those without a partner are ignored. If he is
    // in several at once, the last one wins.
    for (std::size_t i = 0; i < std::min(colliders.size(), subPoints.size()); ++i) {
        if (!colliders[i] || !subPoints[i] || !colliders[i]->bounds().contains(here)) continue;
        subLocation = subPoints[i]->position();
        subRotation = subPoints[i]->rotation();
        hasSubLoc = true;
    }
    // Only the step on which he enters starts the spin. The place and turn of the alcove are kept
    // after he leaves, so hover() can blend back from them.
    if (hasSubLoc && !globalHasSubLoc) {
        trigger("spin");
        setBools({"spinlock"}, true);
    }
    globalHasSubLoc = hasSubLoc;
}

/// The point that he keeps behind never goes back along the path, whatever the player does. A player
/// in another room may be beside the end of the path: he waits for him.
void LodChase::followPlayer() {
    playerPoint = playerPointOld;
    if (PlayerGlobal::instance && bossComponent->CanSeePlayer(false))
        playerPoint = onPath(PlayerGlobal::instance->object().position());
    const SceneObject *here = point(pathNodeIndex), *next = point(pathNodeIndex + 1);
    const auto isNearer = [&](const SceneObject* to) {
        return to &&
               distance(playerPoint, to->position()) < distance(playerPointOld, to->position());
    };
    // Take points at x 0 and 10 and an old value of 4. A player at 6 is nearer to the next point
    // and is accepted; one at 2 is nearer only to the point behind, so 4 stays.
    const bool isAhead = next && isNearer(next);
    if (!isAhead && isNearer(here)) playerPoint = playerPointOld;
    playerPointOld = playerPoint;
    // Direction points backwards, so this lies behind the player.
    targetPoint = playerPoint + direction * lodDistance;
    if (tween <= 0) return;
    const float inside = clamp01(tweenCurve(tween));
    // The alcove draws him in y and z alone; x still comes from the path, so he keeps up with the
    // player along it.
    targetPoint.y = blend(targetPoint.y, subLocation.y, inside);
    targetPoint.z = blend(targetPoint.z, subLocation.z, inside);
}

void LodChase::finish() {
    // From here on these hold the start of the drift, and tween runs again from 0.
    subLocation = object().position();
    subRotation = object().rotation();
    finishedChase = true;
    tween = 0;
}

/// Once he stands, his brain has him to itself.
void LodChase::fall() {
    constexpr float gravity = 3, nearGround = 0.25f;
    if (!endDropPoint) return;
    const Vec3 here = object().position(), ground = endDropPoint->position();
    if (here.y > ground.y + nearGround) {
        // This velocity is a distance for each step, not for each second: with steps of 0.02 he
        // falls 0.06, then 0.12, then 0.18.
        velocity.y -= gravity * Clock::stepTime;
        object().setPosition({here.x, std::max(here.y + velocity.y, ground.y), here.z});
        return;
    }
    object().setPosition(ground);
    trigger("land");
    object().setLayer("Enemy");
    bossComponent->setEnabled(true);
    // Has to follow, since onStep() would put the brain back to sleep on the next step.
    setEnabled(false);
}

// --- Each frame

void LodChase::onFrame() {
    constexpr float aboveHim = 5;
    if (!PlayerGlobal::instance) return;
    const float time = Clock::frameTime();
    react(time);
    sineValue += time;
    floatOffset = {-std::cos(sineValue), std::sin(sineValue), std::cos(sineValue)};
    lookIk->lookOffset.y =
        object().position().y - PlayerGlobal::instance->object().position().y + aboveHim;
    if (!finishedChase)
        hover(time);
    else if (!drop)
        driftToDrop(time);
}

void LodChase::react(float time) {
    constexpr float laughTime = 4;  // seconds until he laughs again
    if (countDown(fingerGunTimer, time)) setBools({"shootlock"}, false);
    // Clears whatever a clip that was cut short has left set. While the cooldown runs, another hit
    // doesn't make him laugh.
    if (countDown(justHitCooldown, time))
        setBools({"laugh", "shoot_prep", "shoot_left", "shoot_right", "deadmeat"}, false);
    if (justHitCooldown > 0 || !PlayerGlobal::instance->JustGotHit()) return;
    justHitCooldown = laughTime;
    setBools({"laugh"}, true);
    trigger("laughtrigger");
}

/// The farther he is behind, the faster he comes after.
void LodChase::hover(float time) {
    constexpr float blendSpeed = 0.5f, bobbing = 5, pace = 0.25f;
    // Two seconds into an alcove and two seconds out of it.
    tween = clamp01(tween + (hasSubLoc ? blendSpeed : -blendSpeed) * time);
    introTween = std::min(introTween + time, 1.0f);
    const Vec3 here = object().position();
    // The distance counts twice, in the share and in the way it is taken of. With a modifier of 1,
    // frames of 0.02 and the intro over, 40 units give a share of 0.2, so 8 units; 20 units give
    // 0.1, so 2. The clamp keeps him from shooting past the goal.
    const float share =
        clamp01(movementSpeedModifier * introTween * distance(here, targetPoint) * time * pace);
    const Vec3 goal = targetPoint + floatOffset * bobbing + offset;
    const Vec3 place = here + (goal - here) * share;
    const Quat turn = blend(baseRot, subRotation, tweenCurve(tween));
    body->moveTo(place, turn);
}

void LodChase::driftToDrop(float time) {
    constexpr float aboveGround = 5;
    const SceneObject* last = point(pathNodeIndex);
    if (!endDropPoint || !last) return;
    // Takes one second to a point 5 above the drop point. From then on onStep() lets him fall, and
    // he keeps the turn he has reached.
    tween = std::min(tween + time, 1.0f);
    const float share = tweenEndCurve(tween);
    object().setPose(blend(subLocation, endDropPoint->position() + axis::up * aboveGround, share),
                     blend(subRotation, last->rotation(), share));
    if (tween < 1) return;
    trigger("drop");
    drop = true;
    SoundEngine::Event("Lord_FloatingDrop", &object());
}

// --- His clips

void LodChase::FireFingerGunPrep(int) {
    fingerGunTimer = 2.5f;
    // Flips on each call, so the two gestures take turns. The timer lets react() release
    // "shootlock" after 2.5 seconds.
    if (std::exchange(right, !right))
        trigger("deadmeat");
    else
        setBools({"shoot_prep", "shootlock"}, true);
}

void LodChase::Anim_EndLaugh() {
    setBools({"laugh", "shoot_prep", "shoot_left", "shoot_right"}, false);
}

void LodChase::Anim_EndSpin() {
    Anim_EndLaugh();
    setBools({"spinlock"}, false);
}

void LodChase::Anim_LandSnap() {
    ScreenShake::ShakeXY(5, 15, 12, 0);
    SoundEngine::Event("Lord_FloatingLand", &object());
}
