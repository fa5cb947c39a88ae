/*
 * Drives a boss fight as a state machine in which each state runs a coroutine. SetState starts the
 * move that moveOf names, onStep advances it, and a move ends by setting the next state.
 * chooseAttack and afterPunch pick that state from the counters, the player's distance and
 * bossPhase. Leaps are split: aimLeap stores the two ends, setInAir opens the flight, and fly()
 * moves her frame by frame. Hand positions are kept in onLateFrame for the blows that moves strike
 * in later steps.
 */
#include "game/bosses/yeti/betty.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/bosses/yeti/icicle.h"
#include "game/core/base_key.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/camera/camera_focus.h"
#include "game/story/cutscenes/soul_scenes.h"

COMPONENT(Betty, AI_Brain,
          FIELDS(roomCentre, roomSize, roomSizeCollisions, musicKey, active,
                 timeBetweenMeleeAttacks, timeBetweenMeleeLastAttacks, dashSpeed, leftHandT,
                 rightHandT, rollingHitbox, impactPrefab, smallImpactPrefab, iciclePrefab,
                 sparkParticles, rollerDustParticles, jumpCurve, snowballPrefab, snowballBone,
                 shoutLines, flashColor, flashFadeTime, endingSoul)
              CALLS(DoActivateTrigger, OnDeath, setInAir, Anim_RoarShout, Anim_FistSlam, bigImpact)
                  HEARS(Anim_PunchDrop, Anim_PunchSlam, Anim_StartSlash, Anim_SwipeStart,
                        Anim_ImpactSlash, Anim_EndSlashSparks, Anim_EndSlash, Anim_PunchJump,
                        Anim_DoublePunchSlam, Anim_DoublePunchEnd, Anim_HopInAir, Anim_HopLand,
                        Anim_JumpSpin, Anim_SpinStartLand, Anim_MegaDashCollideEnd, Anim_EndAnger,
                        Anim_RoarSlam, Anim_RoarEnd, Anim_SpawnSnowball, Anim_ThrowSnowball))

namespace {

constexpr float punchRange = 12;
constexpr int punches = 3, rolls = 3, leaps = 3;

}  // namespace

// --- The fight

void Betty::onStart() {
    AI_Brain::onStart();
    need(*this, control, anim, body, rollerDustParticles, dmg, camFocus, leftHandT, rightHandT,
         rollingHitbox, snowballBone);
    control->SetShouldUpdateRotation(false);
    for (Collider* one : object().getAll<Collider>()) colliders.push_back(one);
    if (active) startPunches();
}

void Betty::DoActivateTrigger() {
    // The exchange sets active while testing it, so a second call does nothing; a dead boss
    // returns before active is touched.
    if (state == AIState::Dead || std::exchange(active, true)) return;
    startPunches();
    if (musicKey && !musicKey->IsUnlocked()) sound("BettyBossStart_NoIntro");
}

void Betty::OnDeath() {
    // Clears every flag first; "dead" has to follow the loop, or it could be cleared along with
    // the rest.
    for (const AnimatorParameter& one : anim->parameters()) anim->setBool(one.name, false);
    setBool("dead", true);
    if (auto* key = object().get<BaseKey>()) key->Unlock();
    SetState(AIState::Dead);
    setEnabled(false);
    body->setVelocity(Vec3(0));
    body->isKinematic = true;
    // roll() stops the dust only at its own end, so a death in the middle of a roll has to stop it
    // here.
    rollerDustParticles->ratePerUnit = 0;
    clearShots();
    for (Icicle* one : world().all<Icicle>()) one->object().destroy();
    if (endingSoul) endingSoul->StartCutscene();
    ScreenFade::Flash(flashColor, flashFadeTime);
}

void Betty::onDisable() {
    AI_Brain::onDisable();
    if (active) hideBossHealth();
}

void Betty::onStep() {
    constexpr float hurt = 0.6f, badlyHurt = 0.3f;
    const PlayerGlobal* player = PlayerGlobal::instance.get();
    if (!active) return guardSleep(dmg.get());
    if (!player) return;
    showBossHealth(dmg.get());
    countDown(smashFloorTimer, Clock::stepTime);
    const float health = dmg->GetCurrentHealthPercent();
    // The limits belong to the worse phase: exactly 0.6 is already Two and exactly 0.3 is Three.
    // Taken anew in each step, so it follows health in both directions.
    bossPhase = health > hurt ? Phase::One : health > badlyHurt ? Phase::Two : Phase::Three;
    // Has to come before moves.step(): roll() sets her speed in there, and clearing it afterwards
    // would stop her.
    body->setVelocity(Vec3(0));  // nobody pushes her about
    moves.step();
}

void Betty::onFrame() {
    constexpr float strongest = 0.5f, growth = 0.25f;  // how she draws the camera
    if (!active) return;
    if (camFocus->strength < strongest) camFocus->strength += growth * Clock::frameTime();
    fly();
}

void Betty::onLateFrame() {
    leftHandPos = leftHandT->position();
    rightHandPos = rightHandT->position();
}

// --- From state to state

bool Betty::SetState(AIState newState) {
    // If the base refuses the change, the present move is left running.
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("Betty: ", enumName(newState));
    moves.begin(moveOf(newState));
    return true;
}

Move Betty::moveOf(AIState newState) {
    switch (newState) {
        case AIState::DecideAttack: return decide();
        case Punch: return punch();
        case BetweenPunches: return betweenPunches();
        case LeapAtPlayer: return leapAtPlayer();
        case HopAway: return hopAway();
        case CurlUp: return curlUp();
        case Roll: return roll();
        case AIState::Stunned: return crash();
        case AIState::Wait: return catchBreath();
        case Roar: return roar();
        case HopToCentre: return hopToCentre();
        case DrumOnFloor: return drum();
        case AIState::Throw: return throwSnow();
        default: return {};
    }
}

// A leap that is cut off never reaches its own setInAir(false), which would leave her without
// colliders and kinematic; this restores them, but only if the change of state is accepted.
void Betty::breakOff() {
    if (SetState(AIState::DecideAttack)) setInAir(false);
}

Move Betty::decide() {
    // A loop, because chooseAttack may only refill a counter and leave the state as it is; the
    // next step then chooses again.
    while (true) {
        co_await nextStep;
        chooseAttack();
    }
}

void Betty::chooseAttack() {
    // No leaps are left. In phase three the floor smash goes first and uses up no rolls, so after
    // it she comes back here, finds smashFloorTimer running and goes on to the rolls. Once
    // rollCount is 0 as well, the leaps are refilled and the cycle starts over.
    if (attackBlockCounter <= 0) {
        if (bossPhase == Phase::Three && smashFloorTimer <= 0)
            SetState(HopToCentre);
        else if (rollCount > 0)
            SetState(HopAway);
        else
            attackBlockCounter = leaps;  // and chooses anew in the next step
        return;
    }
    rollCount = rolls;
    if (length(flat(toPlayer())) < punchRange)
        startPunches();
    else
        SetState(bossPhase == Phase::One || throwCount > 0 ? LeapAtPlayer : AIState::Throw);
}

void Betty::afterPunch() {
    // betweenPunches has already counted the punch, so 0 means that the third one is done.
    if (attackCounter <= 0) return doJumpSlam();
    if (length(flat(toPlayer())) > punchRange) {
        // The first time the player is out of reach she leaps after him; if he is out of reach
        // again at the next such check, the count is 2 and she roars instead.
        if (++outOfRangeCount <= 1) return doJumpSlam();
        outOfRangeCount = 0;
        SetState(Roar);
        return;
    }
    outOfRangeCount = 0;
    // She hops away only if the last blow was a swipe and he is still not in front; after a
    // straight punch she tries a swipe first.
    SetState(!isInFront() && didSwipe ? HopAway : Punch);
}

void Betty::startPunches() {
    attackCounter = punches;
    SetState(Punch);
}

void Betty::doJumpSlam() {
    attackCounter = 0;
    didSwipe = false;
    SetState(LeapAtPlayer);
}

// --- Where she is and where she goes

bool Betty::isInFront() const { return dot(unit(flat(toPlayer())), object().forward()) > 0.4f; }

bool Betty::isWallAhead() const {
    constexpr float looksAhead = 4;
    // Raised by one unit so that the line runs above the floor instead of along it. At a dashSpeed
    // of 16, looking 4 ahead notices a wall a quarter of a second early.
    const Vec3 here = object().position() + axis::up;
    return Globals::instance && physics::lineBlocked(here, here + dashVector * looksAhead,
                                                     Globals::instance->solidLayersIncHookshot,
                                                     physics::Triggers::ignore);
}

Vec3 Betty::centre() const { return roomCentre ? roomCentre->position() : spawnPoint; }

Vec3 Betty::onFloor(Vec3 place) const { return {place.x, centre().y, place.z}; }

Vec3 Betty::insideArena(Vec3 place) const {
    // Without a roomCentre there is no rim to keep to, and only the height is corrected.
    if (!roomCentre) return onFloor(place);
    const Vec3 way = flat(place - centre());
    // A place 20 from the centre with a limit of 12 is pulled in to 12 in the same direction; one
    // inside the limit keeps its distance.
    return centre() + (length(way) > roomSizeCollisions ? unit(way) * roomSizeCollisions : way);
}

void Betty::aimLeap(Vec3 target, float longest) {
    jumpTween = 0;
    jumpStartPos = object().position();
    const Vec3 way = flat(target - jumpStartPos);
    // Shortened first, then kept inside the arena: a target 18 away with a longest of 12 gives a
    // point 12 along the way, which the rim may pull in further.
    jumpEndPos = insideArena(length(way) > longest ? jumpStartPos + unit(way) * longest : target);
}

/// Along the ground; her clips lift her off it.
void Betty::fly() {
    // Being in the air is not enough: curlUp() also sets isInAir but aims no leap, and without
    // this test she would slide along the ends of an older one.
    const bool leaps = state == HopAway || state == HopToCentre || state == LeapAtPlayer ||
                       state == AIState::Stunned;
    if (!isInAir || !leaps) return;
    jumpTween += Clock::frameTime() / jumpTime;
    // The clamp is on the curve's result, so once jumpTween passes 1 she cannot go beyond
    // jumpEndPos.
    object().setPosition(blend(jumpStartPos, jumpEndPos, clamp01(jumpCurve(jumpTween))));
}

// While she is up, her colliders are off and the body is kinematic, so physics cannot disturb the
// path that fly() sets. Whoever switches this on must see that it is switched off again.
void Betty::setInAir(bool on) {
    isInAir = on;
    object().setLayer(on ? "Corpses" : "Enemy");
    body->isKinematic = on;
    for (Collider& one : living(colliders)) one.setEnabled(!on);
}

void Betty::turnToPlayer(float speed) {
    control->UpdateRotation(speed * Clock::stepTime, toPlayer(), 0);
}

/// Waits for this call of a clip; for so many seconds of that time she turns after the player.
Move Betty::aimUntil(std::string_view call, float speed, float seconds) {
    co_await clip(call, [&] {
        // The count runs in this coroutine's own copy of seconds, so it lasts from step to step.
        // With 0.5 she turns for about half a second and then keeps her direction until the call
        // comes.
        countDown(seconds, Clock::stepTime);
        if (seconds > 0) turnToPlayer(speed);
    });
}
