/*
 * Runs a floating caster through a ring of states: he attacks, shrinks away, waits a moment out of
 * the world, grows at a new place and attacks again. SetState guards the changes and enter does
 * what a state needs once, while act does the work of each frame. Some steps wait for a timer,
 * others for a clip: the Anim_ methods end the shrinking and the growing. scaleTime ties his width
 * to his light, and a hit breaks into the ring through GetHit.
 */
#include "game/enemies/shooters/ai_mage_brain.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/damageable_character.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_master.h"
#include "game/ai/ai_sibling.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"

COMPONENT(AI_MageBrain, AI_Brain,
          FIELDS(timeBetweenTeleports, attackRange, shootThree, dontTeleportOnHit, spreadMaxBullets,
                 spreadAngle, onlySpawnOverSolidGround, homeRange, shootBone, bulletTemplate,
                 particleSystems, deathSpawn)
              CALLS(GetHit, OnDeath, Anim_FinishedTeleportOut, Anim_FinishedTeleportIn))

namespace {

constexpr float shrinking = 2;  // of his whole size, a second

}  // namespace

void AI_MageBrain::onStart() {
    constexpr float turning = 5;
    AI_Brain::onStart();
    need(*this, lightSource, control, anim, shootBone, dmgComponent);
    rAct = object().get<RangedActivation>();
    startLightRange = lightSource->range;
    control->SetRotationSpeed(turning);
    control->SetGravity(0);
    control->SetShouldUpdateRotation(false);
}

// --- From state to state

bool AI_MageBrain::SetState(AIState newState) {
    // Death is final, and an Interrupt holds for its 0.1 seconds against everything but death.
    // Callers have to look at the result, as GetHit does before it sets "hit".
    const bool isHeld = state == AIState::Interrupt && timer > 0 && newState != AIState::Dead;
    if (state == AIState::Dead || isHeld) return false;
    if (rAct && newState != AIState::Idle) rAct->setEnabled(false);
    logInfo("CHANGE STATE: ", enumName(newState));
    // The base class may refuse. enter comes after it, so that triggers, sounds and timers belong
    // to changes that really took place.
    if (!AI_Brain::SetState(newState)) return false;
    enter(newState);
    return true;
}

void AI_MageBrain::enter(AIState newState) {
    constexpr float flight = 2, pause = 0.1f;  // seconds
    constexpr Vec3 outOfTheWorld{0, 0, -999};
    switch (newState) {
        case AIState::Idle:
            DisengageCombat();
            control->SetVelocity(Vec3(0));  // nothing slows him down
            break;
        case AIState::Feared:
            timer = flight;
            setBool("spiral", true);
            break;
        case AIState::Attack:
            trigger(shootThree ? "shoot3" : "shoot");
            sound("MageCharge");
            break;
        case AIState::TeleportOut:
            // Off the enemy layer from here until TeleportIn puts him back, so also while he is
            // out of the world.
            object().setLayer("Corpses");
            sound("MageDisappear");
            scaleTime = 1;
            anim->clearTrigger("shoot");  // he may have been struck before he could begin
            anim->clearTrigger("shoot3");
            anim->setTrigger("teleport_out");
            break;
        case AIState::TeleportIn:
            object().setLayer("Enemy");
            for (ParticleSystem& one : living(particleSystems)) one.play();
            sound("MageAppear");
            scaleTime = 0;
            anim->play("Teleport_in");
            break;
        case AIState::Teleport:
            // Has to be kept before he is moved away: chooseNewPlace comes back to it when no
            // place around the player will do.
            lastPlace = object().position();
            object().setPosition(outOfTheWorld);
            timer = pause;
            break;
        case AIState::Interrupt: timer = pause; break;
        default: break;
    }
}

void AI_MageBrain::WakeSibling() {
    AI_Brain::WakeSibling();
    // Who is already fighting or vanishing goes on with it; a second Attack would break into his
    // round.
    if (state != AIState::Idle) return;
    EngageCombat();
    cullAtRange = false;
    SetState(AIState::Attack);
}

void AI_MageBrain::CommunicateTargetPosition(Vec3 p) {
    if (!IsAlive()) return;
    logInfo("Mate told to start fight");
    AI_Brain::CommunicateTargetPosition(p);
}

// --- Each frame

void AI_MageBrain::onFrame() {
    // Before act, which reads the timer in the same frame. It runs on without a player, though the
    // states themselves stand still then.
    countDown(timer, Clock::frameTime());
    if (!PlayerGlobal::instance) return;
    if (IsAlive()) control->UpdateRotation(1, object().position() - playerPosition(), 180);
    act();
}

void AI_MageBrain::act() {
    constexpr float flightSpeed = 6;
    switch (state) {
        case AIState::Idle: return beIdle();
        case AIState::Attack:
            circle();
            if (countDown(attackTimer, Clock::frameTime())) SetState(AIState::TeleportOut);
            return;
        case AIState::Feared:
            // Set anew in each frame, so a wall can turn him only through bounceVector, which
            // onCollisionEnter changes. Two seconds at speed 6 take him along a way of 12.
            control->SetVelocity(unit(bounceVector) * flightSpeed);
            if (timer > 0) return;
            setBool("hit", false);
            setBool("spiral", false);
            SetState(AIState::TeleportOut);
            return;
        case AIState::Interrupt:
            if (timer > 0) return;
            setBool("hit", false);
            SetState(AIState::TeleportOut);
            return;
        case AIState::TeleportOut: return vanish();
        case AIState::TeleportIn: return appear();
        case AIState::Teleport:
            if (timer > 0) return;
            // The place comes before the state, so that he grows where he is going to stand.
            chooseNewPlace();
            SetState(AIState::TeleportIn);
            return;
        case AIState::Dead: return dissolve();
        default: return;
    }
}

void AI_MageBrain::beIdle() {
    if (!CanSeePlayer(fov, false)) return;
    if (siblings) siblings->WakeSiblings();
    EngageCombat();
    cullAtRange = false;
    SetState(AIState::Attack);
}

void AI_MageBrain::circle() {
    constexpr float pace = 3, tooNear = 4;  // within his range
    const Vec3 way = flat(toPlayer());
    Vec3 move = turnAbout(axis::up, 90) * unit(way);
    // Adds a step back to the step aside when he is nearer than attackRange - 4. With a range of
    // 10 that is below 6; with 3.5 the limit is negative and he only circles.
    if (glm::length(way) < attackRange - tooNear) move -= unit(way);
    control->SetVelocity(move * pace);
}

// --- The cast

void AI_MageBrain::StartAttackAnimation() {
    // Set before the way out below, so the time to the next place runs from the cast even if no
    // bolt flies.
    attackTimer = timeBetweenTeleports;
    logInfo("Shoot");
    if (!PlayerGlobal::instance || spreadMaxBullets <= 0) return;
    constexpr float power = 2;
    const Vec3 from = shootBone->position(), way = unit(playerPosition() - from);
    // A broken number is rounded up: 2.5 gives three bolts. With 2 bolts and a spreadAngle of 30
    // they go to -15 and 15 degrees.
    const int count = int(std::ceil(spreadMaxBullets));
    for (int i = 0; i < count; ++i) {
        const float angle = -spreadAngle / 2 + float(i) * 2 * spreadAngle / spreadMaxBullets;
        const Ref<Bullet> bolt = spawn(bulletTemplate, from);
        if (!bolt) return;
        SoundEngine::Event("MageAttack", &bolt->object());
        bolt->Shoot(turnAbout(axis::up, angle) * way, power);
    }
}

void AI_MageBrain::EndAttackAnimation() { control->AbsorbCurrentAngle(); }

// --- From place to place

void AI_MageBrain::vanish() {
    constexpr float small = 0.5f, safeFor = 1;
    if (scaleTime > 0) {
        // The whole shrinking takes half a second. In its second half the timer is set to a full
        // second again and again, which outlasts the 0.1 seconds out of the world. He stays in
        // this state at scale 0 until his clip reports the end.
        if (scaleTime <= small) dmgComponent->invulTimer = safeFor;
        if (countDown(scaleTime, shrinking * Clock::frameTime()))
            for (ParticleSystem& one : living(particleSystems)) one.stop();
    }
    showScale();
}

void AI_MageBrain::appear() {
    if (scaleTime >= 1) return;
    scaleTime = std::min(1.0f, scaleTime + shrinking * Clock::frameTime());
    showScale();
}

void AI_MageBrain::showScale() {
    // Only his width goes; he keeps his height and becomes a thin line.
    object().setLocalScale({scaleTime, 1, scaleTime});
    shine(scaleTime);
}

void AI_MageBrain::shine(float share) { lightSource->range = share * startLightRange; }

/// Back to where he was when there is no good place around the player.
void AI_MageBrain::chooseNewPlace() {
    constexpr int fullTurn = 360, step = 20;  // degrees
    // Home is his way out of a chase that went too far: he appears there, and
    // Anim_FinishedTeleportIn then makes him idle if the player is still out of reach.
    if (!isPlayerInReach()) return object().setPosition(spawnPoint);
    const Vec3 centre = PlayerGlobal::instance->GetLastOnGroundPosition();
    // A random start keeps him from favouring one side. From 50 he tries 50, 70, 90 and so on, 18
    // places in one turn, and takes the first good one.
    const float first = chance().range(0.0f, float(fullTurn));
    for (int angle = 0; angle < fullTurn; angle += step) {
        const Vec3 way = turnAbout(axis::up, first + float(angle)) * axis::right;
        const Vec3 place = centre + way * attackRange;
        if (!isGoodPlace(centre, place)) continue;
        logInfo("Teleport");
        object().setPosition(place);
        return;
    }
    object().setPosition(lastPlace);
}

bool AI_MageBrain::isPlayerInReach() const {
    return homeRange == 0 || alwaysKnowWherePlayerIs ||
           distance(spawnPoint, playerPosition()) < homeRange;
}

void AI_MageBrain::Anim_FinishedTeleportIn() {
    SetState(isPlayerInReach() ? AIState::Attack : AIState::Idle);
}

bool AI_MageBrain::isGoodPlace(Vec3 from, Vec3 place) const {
    constexpr float depth = 5;
    if (!Globals::instance) return true;
    const LayerMask solid = Globals::instance->solidLayers;
    // One above the ground at both ends. A wall between the player and the place rules it out, so
    // he doesn't appear in the next room.
    if (physics::lineBlocked(from + axis::up, place + axis::up, solid)) return false;
    // Looks for ground from one above the place to five below it.
    return !onlySpawnOverSolidGround ||
           physics::lineBlocked(place + axis::up, place - axis::up * depth, solid);
}

// --- Being hit

void AI_MageBrain::GetHit() {
    constexpr float pushed = 3;
    if (!isEngaged) {
        EngageCombat();
        cullAtRange = false;
    }
    // The wait after a cast is over with the hit; the next cast sets it again.
    attackTimer = 0;
    const bool isLeaving = state == AIState::TeleportOut || state == AIState::Teleport;
    if (dontTeleportOnHit) {
        if (PlayerGlobal::instance) bounceVector = object().position() - playerPosition();
        control->SetVelocity(unit(bounceVector) * pushed);
        if (!isLeaving && state != AIState::TeleportIn) SetState(AIState::Feared);
    } else {
        // Who vanishes does so to the end.
        if (!isLeaving && SetState(AIState::Interrupt)) setBool("hit", true);
    }
    EngageCombat();
}

void AI_MageBrain::onCollisionEnter(const Collision& collision) {
    if (state != AIState::Feared || collision.contacts.empty()) return;
    const Vec3 normal = collision.contacts.front().normal;
    // Turned only while he moves into the wall. Going (1, 0, 0) against a normal of (-1, 0, 0)
    // gives -1 and sends him back; a second touch of the same wall gives 1 and leaves him alone.
    if (glm::dot(normal, bounceVector) < 0) bounceVector = glm::reflect(bounceVector, normal);
}

void AI_MageBrain::OnDeath() {
    DisengageCombat();
    anim->play("Death");
    setBool("spiral", false);
    SetState(AIState::Dead);
    // He may die half shrunk, and once he is dead nothing in act widens him again.
    object().setLocalScale(Vec3(1));
    // The deep takes him before he has dissolved.
    if (dmgComponent->currentDamageType == Damageable::DamageType::Drown)
        spawn(deathSpawn, object().position() + axis::up);
}

void AI_MageBrain::dissolve() {
    static const ValueName amount = "_Decay";
    // One second from whole to gone, with the light fading against it. At 1 the work is done, and
    // a further call must not spawn the remains twice.
    if (decay >= 1) return;
    decay = std::min(1.0f, decay + Clock::frameTime());
    shine(1 - decay);
    for (Drawable& one : living(dmgComponent->mesh)) one.properties.set(amount, decay);
    if (decay < 1) return;
    spawn(deathSpawn, object().position(), object().rotation());
    object().destroy();
}
