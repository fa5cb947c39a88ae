/*
 * Drives a spider-like enemy that circles the player, bites, leaps and carries eggs. Each step
 * counts the timers down, runs the code for the current state, and passes the wanted movement to
 * the animator. Animation events set the flags that end a leap or a bite, so states and clips
 * depend on each other. Eggs hatch as health drops, and all that are left hatch at death. One that
 * comes out of an egg is thrown through the air first and joins the fight after landing.
 */
#include "game/enemies/crawlers/ai_lurker.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/actors/damageable_armour.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/movement/footing.h"
#include "game/actors/movement/ground_sensor.h"
#include "game/actors/player_global.h"
#include "game/actors/strike.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/ai/ai_pathfinder.h"
#include "game/core/globals.h"
#include "game/enemies/crawlers/lurker_egg.h"

COMPONENT(AI_Lurker, AI_Brain,
          FIELDS(minAttackWait, maxAttackWait, strafeDirection, maxDistance, minDistance,
                 weaponHitbox, hitRadius, farthestThrow, steepestThrow)
              CALLS(DoDodge, DoSideDodge, OnDeath, Anim_StartAttack, Anim_AttackFrames,
                    Anim_FinishAttack, Anim_Jump, Step))

namespace {

bool isHeads() { return chance().range(0, 100) > 50; }

}  // namespace

void AI_Lurker::onStart() {
    AI_Brain::onStart();
    need(*this, dodger, weaponHitbox, anim, ikLook, pathfinder, control, body, dmg, groundSensor);
    for (LurkerEgg* egg : object().getAllInChildren<LurkerEgg>()) eggList.emplace_back(egg);
    // About half of them circle the other way.
    if (isHeads()) strafeDirection = -strafeDirection;
}

// --- From state to state

bool AI_Lurker::SetState(AIState newState) {
    if (state == AIState::SpawnMinion && newState == AIState::Dash) return false;  // still flies
    // If the base refuses the change, no animation is triggered and no timer is drawn.
    if (!AI_Brain::SetState(newState)) return false;
    switch (newState) {
        // Drawn anew each time it returns to the chase, so every bite or leap is followed by a
        // wait.
        case AIState::Chase: timer = chance().range(minAttackWait, maxAttackWait); break;
        case AIState::Attack:
            trigger("attack");
            dodger->OnCooldown();
            break;
        case AIState::Dash:
            // Set here and not left to Anim_Jump(), as spring() would take a leap that isn't in
            // the air yet for a finished one.
            inAir = true;
            trigger("dodge");
            // Fixed at the start, so the leap doesn't bend when the player moves. The rotation has
            // to be set before the state.
            dodgeVector = turnAbout(axis::up, dodgeRotation) * away();
            break;
        case AIState::Jump: trigger("hop"); break;
        default: break;
    }
    return true;
}

// --- Each step

void AI_Lurker::onStep() {
    if (!PlayerGlobal::instance || state == AIState::Dead) return;
    for (float* one : {&sfxStep, &timer, &spawnTimer}) countDown(*one, Clock::stepTime);
    const bool aware = CanSeePlayer(false);
    look(aware);
    // Strikes in every step while the timer runs; the radius grows with the object's scale.
    if (hitCheckTimer > 0) {
        countDown(hitCheckTimer, Clock::stepTime);
        strikePlayer(object(), weaponHitbox->position(), hitRadius * object().localScale().x);
    }
    act(aware);
    // After act(), which sets the sideways movement that this tests, and before the animator gets
    // it.
    turnAtEdge();
    anim->setFloat("forward", relativeVelocity.z);
    anim->setFloat("side", relativeVelocity.x);
    dropEggs();
}

void AI_Lurker::look(bool aware) {
    if (aware)
        ikLook->LookAt(playerPosition(), 1);
    else if (pathfinder->HasDestination())
        ikLook->LookAt(pathfinder->GetNextWayPoint(), 1);
}

void AI_Lurker::act(bool aware) {
    constexpr float aiming = 10;
    switch (state) {
        case AIState::Idle:
            if (CanSeePlayer(fov, false)) SetState(AIState::Jump);
            return;
        case AIState::Chase: return fight(aware);
        case AIState::Attack:
            drive(0, 0);
            // Turns only between Anim_StartAttack() and Anim_FinishAttack().
            if (aimAttack) control->UpdateRotation(aiming * Clock::stepTime, attackVector, 180);
            return;
        case AIState::Dash: return spring();
        case AIState::Jump:
            // It can turn only while the hop has it off the ground; the landing leads back to the
            // chase.
            if (inAir) facePlayer();
            return;
        case AIState::SpawnMinion: return fly();
        default: return;
    }
}

void AI_Lurker::fight(bool aware) {
    constexpr float behind = 0.3f, patience = 1;
    // Restarts whenever he is seen, so a short loss of sight behind a pillar doesn't end the
    // circling.
    unseenFor = CanSeePlayer(true) ? 0 : unseenFor + Clock::stepTime;
    if (!aware || unseenFor > patience) return approach();
    // Its forward is within about 73 degrees of straight away from him, so he is at its back, and
    // it hops round.
    if (dot(object().forward(), away()) >= behind) {
        SetState(AIState::Jump);
        return;
    }
    keepDistance();
    facePlayer();
    // Waits until the pause is over and he is in reach. If a side dodge finds no room, state and
    // timer stay as they are, and the choice is made again in the next step.
    if (timer > 0 || length(flat(toPlayer())) >= maxDistance) return;
    if (isHeads())
        DoSideDodge();
    else
        SetState(AIState::Attack);
}

/// It has lost him, or feels him behind a wall; until it sees him again, it doesn't bite.
void AI_Lurker::approach() {
    constexpr float nearTarget = 2;
    // Gives back what onStep() has just taken off, so the pause before the bite stands still.
    timer += Clock::stepTime;
    drive(1, 0);
    pathfinder->MoveToPoint(playerPosition(), nearTarget);
}

void AI_Lurker::keepDistance() {
    constexpr float straightening = 2;
    // Measured on the flat, so a difference in height doesn't count.
    const float gap = length(flat(toPlayer()));
    if (gap > maxDistance)
        drive(1, 0, straightening);
    else if (gap < minDistance)
        drive(-1, 0, straightening);
    else
        drive(0, strafeDirection);
}

/// It runs around him the other way then.
void AI_Lurker::turnAtEdge() {
    // After the flip the product is negative until the blended movement has changed sides too: at
    // 0.6 with direction 1 it becomes -0.6. So it doesn't flip back and forth at the edge in every
    // step.
    if (relativeVelocity.x * strafeDirection > 0 &&
        leadsOverEdge(object().position(), body->velocity()))
        strafeDirection = -strafeDirection;
}

void AI_Lurker::drive(float ahead, float aside, float asideSpeed) {
    constexpr float aheadSpeed = 5;
    // Eased and not set, so that the animation blends from one movement to the next.
    relativeVelocity.z = blend(relativeVelocity.z, ahead, aheadSpeed * Clock::stepTime);
    relativeVelocity.x = blend(relativeVelocity.x, aside, asideSpeed * Clock::stepTime);
}

void AI_Lurker::facePlayer() {
    constexpr float turning = 5;
    control->UpdateRotation(turning * Clock::stepTime, away(), 180);
}

// --- Its springs

void AI_Lurker::DoDodge() {
    dodgeRotation = 0;
    dodgeSpeed = 16;
    SetState(AIState::Dash);
    logInfo("DODGED");
}

void AI_Lurker::DoSideDodge() {
    constexpr float room = 14;
    dodgeSpeed = 24;
    dodgeRotation = isHeads() ? 90 : -90;
    // Reads dodgeRotation when it is called, so the second call tests the other side.
    const auto isBlocked = [this] {
        const Vec3 way = turnAbout(axis::up, dodgeRotation) * away();
        return bool(physics::ray(object().position(), way, room));
    };
    if (isBlocked()) {
        dodgeRotation = -dodgeRotation;
        // Blocked on both sides, so it stays in its state.
        if (isBlocked()) return;
    }
    logInfo("SIDE DODGED");
    SetState(AIState::Dash);
}

/// By its velocity, so that walls stop it.
void AI_Lurker::spring() {
    if (!inAir) {
        SetState(AIState::Chase);
        return;
    }
    Vec3 speed = dodgeVector * dodgeSpeed;
    // Keeps the body's own vertical speed; only the horizontal part is the leap's.
    speed.y = body->velocity().y;
    body->setVelocity(speed);
}

void AI_Lurker::Anim_Jump(int takesOff) {
    // Only 1 means the take-off; any other value is a landing.
    inAir = takesOff == 1;
    sound(inAir ? "LurkerDodge" : "LurkerLand");
    if (!inAir) SetState(AIState::Chase);
}

void AI_Lurker::Step(int) {
    constexpr float pause = 0.05f;
    if (sfxStep > 0) return;
    // Footfalls that come within 0.05 seconds of each other make one sound.
    sfxStep = pause;
    sound("LurkerStep");
}

// --- Its bite

void AI_Lurker::Anim_StartAttack() {
    constexpr float toPlayer = 0.8f;
    aimAttack = true;
    // Taken once at the start of the bite, mostly towards the player and a fifth along its present
    // facing, so he can still step aside.
    attackVector = unit(toPlayer * away() - (1 - toPlayer) * object().forward());
}

void AI_Lurker::Anim_FinishAttack() {
    aimAttack = false;
    // Makes its circling harder to foresee after a bite.
    if (isHeads()) strafeDirection = -strafeDirection;
    SetState(AIState::Chase);
}

// --- Its eggs

void AI_Lurker::dropEggs() {
    struct Loss {
        float health;
        int eggs;
    };
    // Below so much health it keeps no more than so many eggs.
    constexpr Loss losses[] = {{0.8f, 4}, {0.6f, 3}, {0.4f, 2}};
    constexpr float pause = 3;
    if (eggCooldown > 0) {
        countDown(eggCooldown, Clock::stepTime);
        return;
    }
    // Eggs that are gone must not count, or it would give up too many.
    std::erase_if(eggList, [](const Ref<LurkerEgg>& egg) { return !egg; });
    const float health = dodger->GetCurrentHealthPercent();
    for (const Loss& loss : losses) {
        // At health 0.5 with five eggs, the first rule hatches one and, after the pause, the
        // second another. With three left no rule applies.
        if (health >= loss.health || int(eggList.size()) <= loss.eggs) continue;
        hatch(*eggList.front());
        eggCooldown = pause;
        return;
    }
}

void AI_Lurker::hatch(LurkerEgg& egg) { egg.Explode(object().position() + object().forward(), 1); }

void AI_Lurker::OnDeath() {
    // The list is emptied first, so dropEggs() finds nothing to hatch a second time.
    for (LurkerEgg& egg : living(std::exchange(eggList, {}))) hatch(egg);
    anim->setEnabled(true);  // it may have been in the air
    anim->setBool("dead", true);
    SetState(AIState::Dead);
}

// --- Out of an egg

void AI_Lurker::SpawnFromEgg(Vec3 way, float speedMod) {
    constexpr float slowest = 10, fastest = 20, safeTime = 0.5f;
    init();
    object().setLayer("Corpses");
    setWalking(false);
    spawnVelocity = unit(way) * chance().range(slowest, fastest) * speedMod;
    spawnVelocity.y = std::min(spawnVelocity.y, steepestThrow);
    // The time until it is back at the height of the throw, but at least a second. An upward speed
    // of 15 against a gravity of 20 gives 1.5 seconds.
    const float flight = std::max(1.0f, 2 * spawnVelocity.y / -physics::gravity().y);
    const float speed = length(flat(spawnVelocity)), limit = farthestThrow / flight;
    // Shortens only the horizontal part, as the flight time was reckoned from the vertical one.
    // With farthestThrow at 15 and 1.5 seconds the limit is 10, so a speed of 20 is halved.
    if (speed > limit)
        spawnVelocity = flat(spawnVelocity) * (limit / speed) + axis::up * spawnVelocity.y;
    flightTime = 0;
    body->setVelocity(spawnVelocity);
    // The least time before it may chase, even if it lands sooner.
    spawnTimer = 1;
    dmg->SetInvul(safeTime);
    SetState(AIState::SpawnMinion);
}

/// In the air it is the body that falls.
void AI_Lurker::setWalking(bool on) {
    anim->setEnabled(on);
    // The movement control is off in flight, so that it doesn't work against the throw.
    control->setEnabled(on);
    body->useGravity = !on;
}

void AI_Lurker::fly() {
    constexpr float longest = 3, deadly = 999;
    flightTime += Clock::stepTime;
    if (flightTime > longest) {  // there was no ground
        dmg->ReceiveDamage({.damage = deadly,
                            .from = object().position(),
                            .at = object().position(),
                            .type = Damageable::DamageType::Hole});
        return;
    }
    // Runs in each step on the ground until spawnTimer is over; only then does the state change.
    if (groundSensor->IsOnGround()) {
        object().setLayer("Enemy");
        setWalking(true);
        if (spawnTimer <= 0) SetState(AIState::Chase);
        return;
    }
    logInfo("PRE SPIDER VEL: ", body->velocity());
    // Restores the throw's horizontal speed, which a collision may have changed, and leaves the
    // fall to gravity.
    body->setVelocity({spawnVelocity.x, body->velocity().y, spawnVelocity.z});
    logInfo("SPIDER VEL: ", body->velocity());
}
