/*
 * Steers a flyer by its heading and height; no forward speed is set here. Idle wanders until the
 * player is seen, Chase circles towards him until a random wait has run out within range, and
 * Attack aims while the clip plays. flyTowards serves the first two: it picks a side to turn to,
 * eases the turn rate over and climbs. The clip opens and shuts the time of biting through
 * Anim_DamageFramesActive, and onLateFrame looks for a victim in between.
 */
#include "game/enemies/flyers/ai_bat.h"

#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_sibling.h"

COMPONENT(AI_Bat, AI_Brain,
          FIELDS(turnSpeed, turnAccel, attackRange, maxWanderRange, maxAttackWaitTime)
              CALLS(Anim_DamageFramesActive, Anim_StopAim, Anim_EndAttack))

namespace {

/// In so many of a hundred cases.
bool happens(int percent) { return chance().range(0, 100) < percent; }

}  // namespace

void AI_Bat::onStart() {
    AI_Brain::onStart();
    need(*this, anim, pathfinder);
    angle = object().eulerAngles().y;
    realTurnSpeed = chance().range(-turnSpeed, turnSpeed);
    moveToggle = happens(49);
    wanderPoint = spawnPoint;
    anim->setFloat("anim_speed", chance().range(0.8f, 1.1f));
}

void AI_Bat::onEnable() {
    AI_Brain::onEnable();
    if (anim) anim->speed = 1;
}

void AI_Bat::onDisable() {
    AI_Brain::onDisable();
    if (anim) anim->speed = 0;
}

// --- From state to state

bool AI_Bat::SetState(AIState newState) {
    constexpr float shortestWait = 0.1f;
    if (!AI_Brain::SetState(newState)) return false;
    if (newState == AIState::Chase) {
        // Drawn anew for every chase, so bats that wake together don't bite in step.
        attackTimer = chance().range(shortestWait, maxAttackWaitTime);
    } else if (newState == AIState::Attack) {
        backupAttackTimer = 0;
        trigger("bite");
        sound("BatPrepAttack");
        aiming = true;
    }
    return true;
}

void AI_Bat::EngageCombat() {
    AI_Brain::EngageCombat();
    sound("BatEngage");
}

void AI_Bat::WakeSibling() {
    EngageCombat();
    trigger("shock");
    SetState(AIState::Chase);
}

void AI_Bat::notice() {
    if (siblings) siblings->WakeSiblings();
    WakeSibling();
}

// --- Each step

void AI_Bat::onStep() {
    if (PlayerGlobal::instance) act();
}

void AI_Bat::act() {
    switch (state) {
        case AIState::Idle: return CanSeePlayer(fov, false) ? notice() : wander();
        case AIState::Chase: return chase();
        case AIState::Attack: return attack();
        default: return;
    }
}

void AI_Bat::wander() {
    constexpr float changeTime = 4;
    wanderChangeTimer += Clock::stepTime;
    if (wanderChangeTimer >= changeTime) {
        wanderChangeTimer = 0;
        const auto some = [] { return chance().range(-1.0f, 1.0f); };
        const Vec3 way = unit(Vec3(some(), 0, some()));
        wanderPoint = spawnPoint + way * chance().range(0.0f, maxWanderRange);
    }
    flyTowards(wanderPoint, 1);
}

void AI_Bat::chase() {
    constexpr float nearGoal = 0.5f, onPath = 0.2f, atPlayer = 0.6f;
    const Vec3 player = playerPosition();
    if (!CanSeePlayer(false)) {
        pathfinder->CreatePathToPoint(player, nearGoal);
        // The smaller the threshold, the sooner it swings back and the closer it keeps to its
        // line. At equal height it turns round about 11 degrees off on a path, 35 when it sees the
        // player and 72 when wandering.
        flyTowards(pathfinder->GetNextWayPoint(), onPath);
        return;
    }
    if (flyTowards(player, atPlayer) >= attackRange) return;
    // Runs down while he is seen and in range; otherwise it stands still and isn't reset.
    countDown(attackTimer, Clock::stepTime);
    if (attackTimer <= 0) SetState(AIState::Attack);
}

void AI_Bat::attack() {
    constexpr float aimSpeed = 5, longest = 3;
    if (aiming) {
        const Vec3 way = toPlayer();
        angle = blendAngle(angle, heading(way), aimSpeed * Clock::stepTime);
        object().setRotation(turnAbout(axis::up, angle));
    }
    backupAttackTimer += Clock::stepTime;
    // A way out in case the clip never reports its end.
    if (backupAttackTimer > longest) SetState(AIState::Chase);
}

// --- Its flight

float AI_Bat::flyTowards(Vec3 goal, float threshold) {
    const Vec3 way = goal - object().position();
    chooseSide(dot(unit(way), object().right()), threshold);
    // Eases from one side to the other instead of jumping. With the default values and a step of
    // 0.02 seconds the share is 0.4: from -120 the rate goes to -24, then to 33.6.
    realTurnSpeed =
        blend(realTurnSpeed, moveToggle ? turnSpeed : -turnSpeed, Clock::stepTime * turnAccel);
    angle += realTurnSpeed * Clock::stepTime;
    object().setRotation(turnAbout(axis::up, angle));
    climb(way.y);
    return length(way);
}

/// Turns round when its goal has passed from one side to the other, mostly.
void AI_Bat::chooseSide(float side, float threshold) {
    constexpr float clearly = 0.95f;
    constexpr int mostly = 89;
    // With the goal nearly ahead or behind the side isn't clear, so the old choice stands.
    if (std::abs(side) < clearly * threshold) return;
    const bool isRight = side > 0;
    if (isRight == didMove) return;
    // Remembered even when the draw below fails: then it goes on circling the wrong way until the
    // goal crosses over again, which makes its flight less regular.
    didMove = isRight;
    if (happens(mostly)) moveToggle = isRight;
}

/// Not into what is above or below.
void AI_Bat::climb(float height) {
    constexpr float level = 0.5f, speed = 15;
    constexpr float roomAbove = 3, roomBelow = 0.5f, sensorHeight = 0.25f;
    static const LayerMask walls = LayerMask::of({"World"});
    const Vec3 here = object().position();
    // Within half a unit it keeps its height, so that it doesn't bob around the goal.
    if (std::abs(height) <= level) return;
    const bool isBlocked =
        height > 0
            ? physics::ray(here, axis::up, roomAbove, walls).has_value()
            : physics::ray(here + axis::up * sensorHeight, -axis::up, roomBelow, walls).has_value();
    if (isBlocked) return;
    object().setPosition(here + axis::up * std::copysign(speed * Clock::stepTime, height));
}

// --- Its bite

void AI_Bat::Anim_DamageFramesActive(bool value) {
    // Each opening clears the mark of the last bite. After a hit, bite sets it again, so one
    // opening doesn't hurt him frame after frame.
    dmgCooldown = false;
    damaging = value;
}

void AI_Bat::Anim_StopAim() {
    aiming = false;
    sound("BatAttack");
}

void AI_Bat::onLateFrame() {
    if (damaging && !dmgCooldown && IsAlive()) bite();
}

void AI_Bat::bite() {
    constexpr float reach = 1.5f, above = 1.5f, depth = 0.1f;
    const Vec3 here = object().position();
    for (const Strike::Target& one :
         Strike(here + axis::up * above + object().forward(), reach, object().forward(), depth)) {
        if (one->object().tag != "Player") continue;
        dmgCooldown = true;
        const Vec3 player = one->object().position();
        Vec3 place = player + (player - here) * 0.5f;
        place.y = here.y + 0.5f;
        one->ReceiveDamage({.from = here, .at = place});
    }
}
