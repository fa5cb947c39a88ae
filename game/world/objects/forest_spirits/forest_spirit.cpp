/*
 * A spirit is idle, in the dancing line or in fear, and each step runs the part for its state. An
 * idle one close to the player enters the controller's line; from then on the controller calls
 * MoveTo(), which leaves the goal and speed that dance() judges by. A fright also comes from the
 * controller and lasts until its timer ends in calmDown(), which leads back to idle. Spirits that
 * are not interactable skip all this and only wait for a fright to pass. State changes should go
 * through setState(), which resets the timers and draws the direction of flight.
 */
#include "game/world/objects/forest_spirits/forest_spirit.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/render/drawable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/core/globals.h"
#include "game/core/sound_engine.h"
#include "game/world/objects/forest_spirits/forest_spirit_controller.h"

COMPONENT(ForestSpirit, Component,
          FIELDS(peer, sleep, randomFace, interactable, state, cullRange, interactChaseRange,
                 mainPetal, otherPetal, heads, happyWaitMin, happyWaitMax)
              CALLS(GetFeared, GetFearedInstant, PlaySound, Anim_SetPetalState, Anim_Head,
                    Anim_ShowRandomHead))

void ForestSpirit::onStart() {
    home = object().position();
    need(*this, anim, body, lookIk, mainPetal, otherPetal);
    constexpr float lookSpeed = 5;
    movement = object().get<CharacterMovementControl>();
    lookIk->lookSpeed = lookSpeed;
    if (movement) {
        movement->SetDefaultRotationOffset(0);
        movement->SetShouldUpdateRotation(false);
    }
    maxHappyWait = chance().range(happyWaitMin, happyWaitMax);
    if (anim) {
        anim->keepStateWhenOff = true;
        anim->setBool("sleep", sleep);
        anim->setBool("peer", peer);
        anim->setFloat("anim_speed", chance().range(0.5f, 1.0f));
    }
    Anim_SetPetalState(1);
    if (randomFace) Anim_ShowRandomHead();
    joinForest();
}

void ForestSpirit::joinForest() {
    // Tried at the start and again at each step, since the controller may not exist yet. The flag
    // keeps the spirit from being listed twice.
    if (didAddToList || !ForestSpiritController::instance) return;
    didAddToList = true;
    ForestSpiritController::instance->AddSpirit(*this);
}

void ForestSpirit::onDestroy() {
    if (ForestSpiritController::instance) ForestSpiritController::instance->RemoveSpirit(*this);
}

void ForestSpirit::onEnable() {
    if (lastHeadState < 0) Anim_ShowRandomHead();
    // The controller takes a spirit out of the line when it switches it off for distance. On its
    // return it must start as idle, or it would dance in a line that no longer holds it.
    if (interactable && object().get<Body>()) setState(SpiritState::Idle);
}

// --- How it looks

void ForestSpirit::Anim_SetPetalState(int v) {
    mainPetal->setEnabled(v == 1);
    otherPetal->setEnabled(v != 1);
}

void ForestSpirit::Anim_Head(int i) {
    lastHeadState = i;
    // An index outside the list hides all the heads.
    for (int each = 0; each < int(heads.size()); ++each)
        if (heads[each]) heads[each]->setEnabled(each == i);
}

void ForestSpirit::Anim_ShowRandomHead() {
    if (!heads.empty()) Anim_Head(chance().range(0, int(heads.size())));
}

void ForestSpirit::PlaySound(std::string_view name) {
    // The flag is set by the first step, so sounds asked for before that are dropped.
    if (isInitialised) SoundEngine::Event(name, &object());
}

void ForestSpirit::look(float weight) { lookIk->SetMasterWeight(weight); }

// --- From state to state

void ForestSpirit::setState(SpiritState newState) {
    constexpr int widest = 90;  // degrees
    // Entering the present state again changes nothing, so a second fright neither prolongs the
    // first nor turns its direction.
    if (std::exchange(state, newState) == newState) return;
    look(newState == SpiritState::Feared ? 0 : 1);
    superHappyTimer = 0;
    if (newState != SpiritState::Feared) return;
    fearTimer = chance().range(3.0f, 6.0f);
    fearDelay = chance().range(0.2f, 0.8f);
    // This points towards the player, up to 90 degrees to either side, and runAway() takes the
    // opposite. Drawn 30 degrees off the player, it leads 30 degrees off the straight way from
    // him.
    fearVector = turnAbout(axis::up, float(chance().range(-widest, widest))) * toPlayer();
}

void ForestSpirit::GetFeared() {
    constexpr float topSpeed = 18, acceleration = 1.5f;
    if (!interactable) {
        logInfo("FEARED");
        // An interactable spirit takes fright only out of the line; an idle one ignores the call.
        setState(SpiritState::Feared);
    } else if (state == SpiritState::Conga) {
        PlaySound("ForestSpirit_Scared");
        setState(SpiritState::Feared);
        if (!movement) return;
        movement->maxSpeed = topSpeed;
        movement->acceleration = acceleration;
    }
}

void ForestSpirit::GetFearedInstant() {
    if (state != SpiritState::Conga) return;
    setState(SpiritState::Feared);
    // setState() has just drawn a longer time and a delay, so these values must be written after
    // it.
    fearTimer = chance().range(2.0f, 4.0f);
    fearDelay = 0;
    startle();
}

void ForestSpirit::startle() {
    fearAnimTween = 1;
    excited = false;
    anim->setTrigger("feared");
    anim->setFloat("fear", 1);
    anim->setBool("excited", false);
}

// --- Each step

void ForestSpirit::onStep() {
    isInitialised = true;
    joinForest();
    if (!interactable) {
        if (state == SpiritState::Feared) calmDown();
        return;
    }
    climbOut();
    switch (state) {
        case SpiritState::Idle: return rest();
        case SpiritState::Conga: return dance();
        case SpiritState::Feared: return runAway();
    }
}

/// A stone that had carried it is gone: it goes back to where it lives.
void ForestSpirit::climbOut() {
    constexpr float deep = 3;
    // With its home at height 10, a spirit at 7 or lower is brought back.
    if (object().position().y > home.y - deep) return;
    if (ForestSpiritController* forest = ForestSpiritController::instance.get())
        forest->RemoveConga(*this);
    object().setPosition(home);
    // runAway() still follows in this step and finds the time used up, so the fright ends with its
    // sound and animation, which a direct change to idle would leave out.
    if (state == SpiritState::Feared)
        fearTimer = 0;  // it calms down there
    else
        setState(SpiritState::Idle);
}

Vec3 ForestSpirit::toPlayer() const {
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    return player ? player->object().position() - object().position() : Vec3(0);
}

bool ForestSpirit::sees(Vec3 point) const {
    // Both ends are raised by one unit, so that the line does not run along the floor. Without
    // Globals nothing is seen, and MoveTo() gives no input.
    return Globals::instance &&
           !physics::lineBlocked(object().position() + axis::up, point + axis::up,
                                 Globals::instance->solidLayers);
}

void ForestSpirit::turnTo(Vec3 way) {
    constexpr float turnSpeed = 5;  // a share of the way a second
    if (movement) movement->UpdateRotation(Clock::stepTime * turnSpeed, way, 180);
}

void ForestSpirit::rest() {
    constexpr float calmingDown = 3;  // seconds
    anim->setFloat("speed", 0);
    // startle() sets this to 1 and it falls by a third each second, so for about three seconds of
    // rest the spirit cannot join the line. Meanwhile it turns to fearVector, roughly towards the
    // player.
    if (fearAnimTween > 0) {
        logTrace("ForestSpirit feared: ", fearAnimTween);
        countDown(fearAnimTween, Clock::stepTime / calmingDown);
        anim->setFloat("fear", 0);
        turnTo(fearVector);
    } else if (PlayerGlobal::instance && length(toPlayer()) < interactChaseRange) {
        logInfo("ForestSpirit start conga ");
        if (!ForestSpiritController::instance) return;
        ForestSpiritController::instance->AddConga(*this);
        cantSeeTimer = 0;
        // Its own place serves as the goal until the controller gives one; an old goal far away
        // could count against it in dance().
        movingPoint = object().position();
        setState(SpiritState::Conga);
    }
}

void ForestSpirit::dance() {
    constexpr float moving = 0.5f, farthest = 12, patience = 2;
    if (speed > moving && excited) beExcited(false);
    const Vec3 here = object().position();
    // The sum is the player's position. The spirit keeps its place while it sees him and its goal
    // is less than 12 units away; after more than two seconds without either of these it leaves
    // the line.
    if (distance(movingPoint, here) < farthest && sees(here + toPlayer())) {
        cantSeeTimer = 0;
        // Only unbroken standing counts: any step at 0.5 or faster starts the wait again.
        superHappyTimer = speed < moving ? superHappyTimer + Clock::stepTime : 0;
        if (superHappyTimer >= maxHappyWait && !excited) beExcited(true);
        return;
    }
    superHappyTimer = 0;
    cantSeeTimer += Clock::stepTime;
    if (cantSeeTimer <= patience) return;
    if (ForestSpiritController::instance) ForestSpiritController::instance->RemoveConga(*this);
    setState(SpiritState::Idle);
}

void ForestSpirit::beExcited(bool on) {
    constexpr int happyHead = 1;
    excited = on;
    look(on ? 0 : 1);
    anim->setBool("excited", on);
    if (on)
        Anim_Head(happyHead);
    else
        Anim_ShowRandomHead();
}

void ForestSpirit::runAway() {
    constexpr float ahead = 3;
    if (countDown(fearDelay, Clock::stepTime)) startle();
    // The goal is set anew at each step, three units ahead and so beyond the arrival distance of
    // one, which keeps the spirit running until the timer ends.
    MoveTo(object().position() - unit(flat(fearVector)) * ahead, false);
    calmDown();
}

void ForestSpirit::calmDown() {
    fearTimer -= Clock::stepTime;
    if (fearTimer > 0) return;
    PlaySound("ForestSpirit_Look");
    anim->setTrigger("unfear");
    setState(SpiritState::Idle);
}

void ForestSpirit::MoveTo(Vec3 point, bool facePlayer) {
    constexpr float arrived = 1, braking = 0.9f;
    if (!movement) return;
    movingPoint = point;
    const Vec3 way = point - object().position();
    // With the way blocked it gets no input and is not braked either, but it still turns and
    // reports its speed.
    if (sees(point)) {
        if (length(way) > arrived)
            movement->TakeMovementInput(unit(flat(way)), 1);
        else
            movement->MultiplyVelocity(braking);
    }
    // Measured without height, so that falling does not count as walking when dance() looks for
    // rest.
    speed = length(flat(movement->GetVelocity()));
    anim->setFloat("speed", speed);
    turnTo(facePlayer ? toPlayer() : way);
}
