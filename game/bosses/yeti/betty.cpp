#include "game/bosses/yeti/betty.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/damageable.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/bosses/boss.h"
#include "game/core/base_key.h"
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
              CALLS(DoActivateTrigger, OnDeath, setInAir, Anim_PunchDrop, Anim_PunchSlam,
                    Anim_StartSlash, Anim_SwipeStart, Anim_ImpactSlash, Anim_EndSlashSparks,
                    Anim_EndSlash, Anim_PunchJump, Anim_DoublePunchSlam, Anim_DoublePunchEnd,
                    Anim_HopInAir, Anim_HopLand, Anim_JumpSpin, Anim_SpinStartLand,
                    Anim_MegaDashCollideEnd, Anim_EndAnger, Anim_RoarShout, Anim_RoarSlam,
                    Anim_RoarEnd, Anim_FistSlam, Anim_SpawnSnowball, Anim_ThrowSnowball, bigImpact))

namespace {

constexpr float punchRange = 12;
constexpr float leapLength = 12, leapTime = 0.75f;
constexpr float armLength = 1.8f;  // her fists come down so far ahead of her
constexpr int punches = 3, rolls = 3, leaps = 3;

}  // namespace

// --- The fight

void Betty::onStart() {
    AI_Brain::onStart();
    need(*this, control, anim, body, rollerDustParticles, endingSoul, dmg, camFocus, leftHandT,
         rightHandT, sparkParticles, rollingHitbox, shoutLines, snowballBone);
    control->SetShouldUpdateRotation(false);
    for (Collider* one : object().getAll<Collider>()) colliders.push_back(one);
    if (active) startPunches();
}

void Betty::DoActivateTrigger() {
    if (state == AIState::Dead || std::exchange(active, true)) return;
    startPunches();
    if (musicKey && !musicKey->IsUnlocked()) sound("BettyBossStart_NoIntro");
}

void Betty::OnDeath() {
    for (const AnimatorParameter& one : anim->parameters()) anim->setBool(one.name, false);
    setBool("dead", true);
    if (auto* key = object().get<BaseKey>()) key->Unlock();
    SetState(AIState::Dead);
    setEnabled(false);
    body->setVelocity(Vec3(0));
    body->isKinematic = true;
    rollerDustParticles->ratePerUnit = 0;
    clearShots();
    endingSoul->StartCutscene();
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
    countDown(timer, Clock::stepTime);
    countDown(smashFloorTimer, Clock::stepTime);
    const float health = dmg->GetCurrentHealthPercent();
    bossPhase = health > hurt ? Phase::One : health > badlyHurt ? Phase::Two : Phase::Three;
    turn();
    if (isSwiping) strike(swipeSide ? rightHandPos : leftHandPos);
    act();
}

void Betty::onFrame() {
    constexpr float strongest = 0.5f, growth = 0.25f;  // how she draws the camera
    if (!active) return;
    if (camFocus->strength < strongest) camFocus->strength += growth * Clock::frameTime();
    if (isSwiping) sweep();
    fly();
}

void Betty::onLateFrame() {
    leftHandPos = leftHandT->position();
    rightHandPos = rightHandT->position();
}

// --- From state to state

bool Betty::SetState(AIState newState) {
    if (!AI_Brain::SetState(newState)) return false;
    logInfo("Betty: ", enumNames(newState)[std::size_t(newState)]);
    enter(newState);
    return true;
}

void Betty::enter(AIState newState) {
    constexpr float hopBack = 15, hopSpeed = 35, centreSpeed = 25, betweenSmashes = 15;
    constexpr float shortest = 0.1f, longest = 2;  // seconds of a hop
    constexpr float spinsUp = 0.35f;
    const Vec3 centre = roomCentre ? roomCentre->position() : spawnPoint;
    const Vec3 here = object().position();
    switch (newState) {
        case BetweenPunches:
            timer = attackCounter <= 1 ? timeBetweenMeleeLastAttacks : timeBetweenMeleeAttacks;
            --attackCounter;
            break;
        case Roar:
            trigger("roar");
            sound("BettyPrepBigPunch");
            break;
        case HopAway: {
            trigger("backstep");
            const Vec3 away = unit(flat(here - unit(flat(toPlayer())) * hopBack - centre));
            aimLeap(centre + away * roomSize, leapLength);
            jumpTime = std::clamp(distance(jumpStartPos, jumpEndPos) / hopSpeed, shortest, longest);
            break;
        }
        case Punch: punch(); break;
        case AIState::Stunned: startTurning(5); break;
        case AIState::Throw:
            ++throwCount;
            trigger("throw");
            break;
        case LeapAtPlayer:
            throwCount = 0;
            --attackBlockCounter;
            trigger("doublepunch");
            aimLeap(playerPosition() - unit(flat(toPlayer())) * armLength, leapLength);
            jumpTime = leapTime;
            break;
        case HopToCentre:
            smashFloorTimer = betweenSmashes;
            trigger("backstep");
            aimLeap(centre, physics::endless);
            jumpTime =
                std::clamp(distance(jumpStartPos, jumpEndPos) / centreSpeed, shortest, longest);
            break;
        case DrumOnFloor: trigger("megaslam"); break;
        case CurlUp:
            --rollCount;
            trigger("megadash");
            break;
        case Roll:
            dashVector = unit(flat(toPlayer()));
            timer = spinsUp;
            break;
        default: break;
    }
}

void Betty::act() {
    if (state == Roll) return roll();
    body->setVelocity(Vec3(0));  // nobody pushes her about
    if (state == AIState::DecideAttack) return chooseAttack();
    if (timer > 0) return;
    if (state == BetweenPunches) afterPunch();
    if (state == AIState::Wait) SetState(waitNextState);
}

bool Betty::smashesFloor() const { return bossPhase == Phase::Three && smashFloorTimer <= 0; }

void Betty::chooseAttack() {
    if (smashesFloor()) return void(SetState(HopToCentre));
    if (attackBlockCounter <= 0) {
        if (rollCount > 0) return void(SetState(HopAway));
        attackBlockCounter = leaps;
        SetState(AIState::DecideAttack);  // and chooses anew in the next step
        return;
    }
    const bool hasRolled = std::exchange(rollCount, rolls) == 0;
    const bool throws = bossPhase != Phase::One && throwCount == 0;
    if (length(flat(toPlayer())) < punchRange && !(hasRolled && throws))
        startPunches();
    else
        SetState(throws ? AIState::Throw : LeapAtPlayer);
}

void Betty::afterPunch() {
    if (attackCounter <= 0) return doJumpSlam();
    if (length(flat(toPlayer())) > punchRange) {
        if (++outOfRangeCount <= 1) return doJumpSlam();
        outOfRangeCount = 0;
        SetState(Roar);
        return;
    }
    outOfRangeCount = 0;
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

void Betty::punch() {
    const bool inFront = isInFront();
    rightHand = !rightHand;
    didSwipe = !inFront;
    anim->setBool("infront", inFront);
    anim->setBool("right", dot(flat(toPlayer()), object().right()) > 0);
    anim->setBool("right_hand", rightHand);
    trigger("punch");
    sound("BettyPrepPunch");
}

void Betty::wait(AIState next, float seconds) {
    waitNextState = next;
    timer = seconds;
    SetState(AIState::Wait);
}

// --- Where she is and where she goes

bool Betty::isInFront() const { return dot(unit(flat(toPlayer())), object().forward()) > 0.4f; }

Vec3 Betty::onFloor(Vec3 place) const {
    return {place.x, roomCentre ? roomCentre->position().y : spawnPoint.y, place.z};
}

Vec3 Betty::insideArena(Vec3 place) const {
    if (!roomCentre) return onFloor(place);
    const Vec3 centre = roomCentre->position(), way = flat(place - centre);
    return centre + (length(way) > roomSizeCollisions ? unit(way) * roomSizeCollisions : way);
}

void Betty::aimLeap(Vec3 target, float longest) {
    jumpTween = 0;
    jumpStartPos = object().position();
    const Vec3 way = flat(target - jumpStartPos);
    jumpEndPos = insideArena(length(way) > longest ? jumpStartPos + unit(way) * longest : target);
}

/// Along the ground; her clips lift her off it.
void Betty::fly() {
    const bool leaps = state == HopAway || state == HopToCentre || state == LeapAtPlayer ||
                       state == AIState::Stunned;
    if (!isInAir || !leaps) return;
    jumpTween += Clock::frameTime() / jumpTime;
    object().setPosition(blend(jumpStartPos, jumpEndPos, clamp01(jumpCurve(jumpTween))));
}

void Betty::setInAir(bool on) {
    isInAir = on;
    object().setLayer(on ? "Corpses" : "Enemy");
    body->isKinematic = on;
    for (Collider& one : living(colliders)) one.setEnabled(!on);
}

void Betty::startTurning(float speed, float seconds) {
    canTurn = true;
    turnSpeed = speed;
    if (seconds > 0) turnTimer = seconds;
}

void Betty::stopTurning() {
    canTurn = false;
    turnTimer = 0;
}

void Betty::turn() {
    if (countDown(turnTimer, Clock::stepTime)) canTurn = false;
    if (canTurn) control->UpdateRotation(turnSpeed * Clock::stepTime, toPlayer(), 0);
}
