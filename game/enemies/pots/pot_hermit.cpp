/*
 * Runs an enemy that hides as a pot, flips onto its legs when it notices the player and goes after
 * him. flipAndEngage only starts the flip; the clips then call the Begin and Finish methods, which
 * lead from PrepJump through JumpSlam to Chase. In Chase it follows a path to the player's last
 * known place, and an explosive one switches to a straight charge as soon as it sees him.
 */
#include "game/enemies/pots/pot_hermit.h"

#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_pathfinder.h"
#include "game/ai/ai_sibling.h"

COMPONENT(PotHermit, AI_Wanderer,
          FIELDS(explosive, legs, insides)
              CALLS(BeginFlipUpright, FinishFlipToActive, BeginFlipToTurtle, FinishFlipToTurtle,
                    Anim_HideLegs))

void PotHermit::onStart() {
    AI_Wanderer::onStart();
    need(*this, control, anim, hunter, legs, insides, dmg);
    control->SetRotationSpeed(5);
    control->SetDefaultRotationOffset(0);
    showLegs(false);
}

void PotHermit::onFrame() {
    if (state != AIState::Chase && state != AIState::Feared) return;
    // Speed as a share of the maximum, without its vertical part, so that a fall doesn't look like
    // running.
    anim->setFloat("speed", length(flat(control->GetVelocity())) / control->maxSpeed);
}

// --- Out of hiding

void PotHermit::onStep() {
    constexpr float allAround = 360;
    if (state == AIState::Idle && CanSeePlayer(allAround, false) && isAtPlayersHeight())
        flipAndEngage();
    if (state == AIState::Chase) chase();
}

/// A bang on another floor would be wasted.
bool PotHermit::isAtPlayersHeight() const {
    constexpr float below = 1, above = 3;
    if (!explosive) return true;
    if (!PlayerGlobal::instance) return false;
    const float height = object().position().y - playerPosition().y;
    // It may stand up to 1 below the player or up to 3 above him: at height 5 it wakes for a
    // player at 3, not for one at 7.
    return height > -below && height < above;
}

// A sibling's call skips the tests of sight and height that onStep makes.
void PotHermit::WakeSibling() {
    AI_Wanderer::WakeSibling();
    flipAndEngage();
}

void PotHermit::flipAndEngage() {
    constexpr float alert = 60;
    if (state == AIState::Feared) return;  // it has no pot left to flip
    if (siblings) siblings->WakeSiblings();
    visionDistance = alert;
    trigger("flip");
    hunter->StartHunting();
    sound("PotMimicJump");
    SetState(AIState::PrepJump);
}

void PotHermit::BeginFlipUpright() {
    showLegs(true);
    sound("PotMimicFlip");
    // onStep does nothing in this state, nor in PrepJump, so the chase can't begin before the clip
    // has finished the flip.
    SetState(AIState::JumpSlam);
}

void PotHermit::FinishFlipToActive() {
    stop();
    SetState(AIState::Chase);
}

void PotHermit::BeginFlipToTurtle() {
    sound("PotMimicJump");
    SetState(AIState::BackStep);
}

void PotHermit::FinishFlipToTurtle() { SetState(AIState::Idle); }

void PotHermit::showLegs(bool on) {
    legs->setEnabled(on);
    insides->setEnabled(!on);
}

void PotHermit::stop() { control->SetVelocity(Vec3(0)); }

// --- After the player

Vec3 PotHermit::lastSeenPlayer() const { return hunter->GetLastKnownPlayerPosition(); }

void PotHermit::chase() {
    if (!kamikaze) run();
    if (explosive) charge();
}

void PotHermit::run() {
    constexpr float nearPlayer = 2;
    pathfinder->MoveToPoint(lastSeenPlayer(), nearPlayer);
}

void PotHermit::charge() {
    constexpr float bend = 0.2f;  // share of the way a second: who steps aside is missed
    constexpr float middle = 1, reach = 2;
    const Vec3 here = object().position(), way = unit(lastSeenPlayer() - here);
    if (!kamikaze) {
        // Sight is needed only to begin the charge. Nothing here clears kamikaze again, so it goes
        // on after the player is out of view.
        if (!CanSeePlayer(false)) return;
        kamikaze = true;
        // The path has to end here, or it would go on steering against the direct input below.
        pathfinder->StopMovement();
        explosionChargeDir = way;
    }
    // With a step of 0.02 seconds this is 0.4 percent of the way to the new direction.
    explosionChargeDir = blend(explosionChargeDir, way, bend * Clock::stepTime);
    control->TakeMovementInput(explosionChargeDir, 1);
    // Cast one unit above its origin, to keep off the floor. Triggers are ignored, so that walking
    // into a mere zone sets nothing off.
    if (physics::ray(here + axis::up * middle, explosionChargeDir, reach, layers::seen(),
                     physics::Triggers::ignore))
        detonate();
}

void PotHermit::detonate() {
    const Vec3 here = object().position();
    // The damage goes to itself; no blast is made here.
    dmg->ReceiveDamage({.from = here});
}
