/*
 * Runs the giant knight as a state machine: he chases, strikes within reach, pauses to decide, and
 * from time to time travels by cross and fires his laser. SetState does the work of entering a
 * state, act its work per frame. Events in his clips land the blows, choose the foot he turns
 * about and start the beam. A journey goes Teleport, TeleportOut, TeleportIn, Laser; in TeleportIn
 * he waits until CrossTeleporter calls Respawn. The one timer serves as pause, size, glow and
 * laser time, so its meaning hangs on the state.
 */
#include "game/bosses/knight/knight_boss.h"

#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/knight/cross_teleporter.h"
#include "game/bosses/knight/knight_damageable.h"
#include "game/bosses/knight/laser_beam.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(KnightBoss, _BOSS,
          FIELDS(leftFoot, rightFoot, leftHand, rightHand, ikLookWeight, headCross, teleporterCross,
                 scalePivot, laserBeam, aimTarget, dustParticles, sparkParticles, slamPrefab)
              CALLS(Respawn, OnDeath, StartLaser, Footstep, FootUp, StopWalk, StartSlam, StartSwing,
                    SlamImpact, SwipeImpact, EndSwipe, RevertPose, GrabCurrentAngle, DropToKnee,
                    CorpseSlam))

namespace {

constexpr float reach = 8;
constexpr float betweenJourneys = 20;  // seconds
constexpr float smallest = 0.05f;      // his size in the cross

}  // namespace

void KnightBoss::onStart() {
    _BOSS::onStart();
    need(*this, ikLookAt, knightDmg, headCross, body, anim, aimTarget, dustParticles, laserBeam,
         scalePivot, sparkParticles, teleporterCross);
    teleporterCross->SetKnight(this);
    floorY = object().position().y;
}

// --- The fight

void KnightBoss::StartFight() {
    if (!startedFight) sound("KnightBossStart");
    _BOSS::StartFight();
    SetState(AIState::Chase);
}

void KnightBoss::OnDeath() {
    // Death can come in mid-journey; he must be full size and back under his old parent before
    // this component stops updating.
    if (isInCross) leaveCross();
    laserBeam->StopLaser();
    aimTarget->hardTrack = true;  // its ring goes
    setEnabled(false);
}

void KnightBoss::onDisable() {
    _BOSS::onDisable();
    if (startedFight) hideBossHealth();
}

void KnightBoss::onFrame() {
    constexpr float slowly = 0.1f;
    const float time = Clock::frameTime();
    // In the cross his place follows the pivot, so pinning him to the floor would tear him out of
    // it.
    if (!isInCross) {
        const Vec3 here = object().position();
        if (here.y != floorY) object().setPosition({here.x, floorY, here.z});
    }
    lookAtPlayer();
    if (!startedFight) {
        guardSleep(dmg.get());
        ikLookTween = blend(ikLookTween, ikLookWeight, time * slowly);
        return;
    }
    showBossHealth(dmg.get());
    if (!isInCross) countDown(timer, time);  // there it tells his size and his glow
    countDown(laserTimer, time);
    if (swipeAttack > 0 && time > 0) sweep();  // or a pause would be full of its dust
    act(time);
}

void KnightBoss::act(float time) {
    constexpr float glowUp = 4, brightest = 5;
    switch (state) {
        case AIState::Chase: return chase(time);
        case AIState::DecideAttack:
            if (timer > 0) return;
            logInfo("decide attack");
            playerDistance() < reach ? doSlam() : void(SetState(AIState::Chase));
            return;
        case AIState::Teleport:
            // Glows up in a quarter of a second: after 0.1 seconds the tween is 0.4 and the glow
            // 2.
            teleportTween = std::min(teleportTween + time * glowUp, 1.0f);
            knightDmg->overrideGlow = teleportTween * brightest;
            if (teleportTween >= 1) SetState(AIState::TeleportOut);
            return;
        case AIState::TeleportOut: return shrink(time);
        case AIState::TeleportIn: return regrow(time);
        case AIState::Laser:
            ikLookTween = blend(ikLookTween, 1, time);
            if (timer > 0 && !laserBeam->HitPlayer()) return;
            timer = 0;
            setBool("laser", false);
            laserBeam->StopLaser();
            SetState(AIState::Chase);
            return;
        case AIState::Slam:
        case AIState::SlamLeft:
        case AIState::SlamRight: ikLookTween = blend(ikLookTween, 0, time); return;
        default: return;
    }
}

bool KnightBoss::SetState(AIState newState) {
    if (!_BOSS::SetState(newState)) return false;
    // Each state but Laser keeps the aim hard on its target, which also hides it; enter() lets go
    // for the laser.
    aimTarget->hardTrack = true;
    enter(newState);
    return true;
}

void KnightBoss::enter(AIState newState) {
    constexpr float laserTime = 6, firstAim = 5;
    switch (newState) {
        case AIState::Chase: setBool("walk", true); break;
        case AIState::DecideAttack:
            logInfo("State decide attack, timer 1 ");
            timer = 1;
            break;
        case AIState::Teleport:
            sound("KnightTeleportBegin");
            setBool("walk", false);
            teleportTween = 0;
            break;
        case AIState::TeleportOut: goIntoCross(); break;
        case AIState::Laser:
            sound("KnightLaserCharge");
            aimTarget->hardTrack = false;
            aimTarget->object().setPosition(object().position() + object().forward() * firstAim);
            setBool("laser", true);
            timer = laserTime;
            break;
        case AIState::Slam:
            logInfo("&&&&anim slam");
            attack("fist_slam", "KnightPrepSlam");
            break;
        case AIState::SlamLeft: attack("left_swing", "KnightPrepSwing"); break;
        case AIState::SlamRight: attack("right_swing", "KnightPrepSwing"); break;
        default: break;
    }
}

void KnightBoss::attack(std::string_view clip, std::string_view soundName) {
    setBool("walk", false);
    trigger(clip);
    sound(soundName);
    footPivot = nullptr;
}

void KnightBoss::chase(float time) {
    ikLookTween = blend(ikLookTween, ikLookWeight, time);
    const bool isFar = playerDistance() > reach;
    setBool("walk", isFar);
    if (!isFar) doSlam();
    turnAboutFoot(time);
    // doSlam may have started a journey already; it has then reset laserTimer, so none is started
    // twice.
    if (laserTimer > 0) return;
    laserTimer = betweenJourneys;
    SetState(AIState::Teleport);
}

void KnightBoss::doSlam() {
    constexpr int attacks = 5;
    constexpr float straightAhead = 0.8f;
    logInfo("DO SLAM");
    if (punchCounter >= attacks || laserTimer <= 0) {
        punchCounter = 0;
        laserTimer = betweenJourneys;
        SetState(AIState::Teleport);
        return;
    }
    const Vec3 way = unit(toPlayer());
    const float ahead = dot(way, object().forward());
    logInfo("DO A SLAM: ", ahead);
    // Above 0.8 means within about 37 degrees of straight ahead. On level ground a player 60
    // degrees to the right gives 0.5, so the right hand swings.
    SetState(ahead > straightAhead            ? AIState::Slam
             : dot(way, object().right()) > 0 ? AIState::SlamRight
                                              : AIState::SlamLeft);
    ++punchCounter;
}

// --- How he moves

void KnightBoss::lookAtPlayer() { ikLookAt->LookAt(playerPosition(), ikLookTween); }

void KnightBoss::turnAboutFoot(float time) {
    if (!footPivot) return;
    const Vec3 here = object().position(), foot = footPivot->position();
    currentAngle = blendAngle(currentAngle, heading(playerPosition() - here), time);
    const Quat turned = turnAbout(axis::up, currentAngle);
    // The turn from his present rotation to the new one. Applied to his offset from the foot, it
    // swings him around that foot, which stays where it is; turning him about his own centre would
    // make it slide.
    const Quat turn = turned * glm::inverse(object().rotation());
    object().setPose(foot + turn * (here - foot), turned);
}

void KnightBoss::Footstep(int right) {
    constexpr float aheadOfFoot = 1.5f;
    sound("KnightStep");
    ScreenShake::ShakeXY(4, 10, 8, 0);
    footPivotStored = right == 1 ? rightFoot : leftFoot;
    if (footPivotStored)
        emitDust(footPivotStored->position() + object().forward() * aheadOfFoot, 10);
    // No pivot until FootUp: only then does he turn about the foot that has just landed.
    footPivot = nullptr;
}

// Needed once a clip has turned him, or turnAboutFoot goes on from the old yaw and jerks him back.
void KnightBoss::GrabCurrentAngle() { currentAngle = object().eulerAngles().y; }

// --- Into the cross and out of it

void KnightBoss::setPivotScale(float size) const { scalePivot->setLocalScale(Vec3(size)); }

void KnightBoss::goIntoCross() {
    timer = 1;
    SceneObject& cross = teleporterCross->object();
    cross.setOn(true);
    cross.setPose(headCross->position(), headCross->rotation());
    headCross->setOn(false);
    // Full size before he joins the pivot and again before he leaves it, so that no shrunken scale
    // is carried over to him.
    setPivotScale(1);
    oldParent = object().parent();
    isInCross = true;
    // Physics must not move him while the pivot carries him.
    body->isKinematic = true;
    object().setParent(scalePivot.get());
}

void KnightBoss::shrink(float time) {
    constexpr float shrinking = 3;
    // Here the timer is his size, from 1 to 0 in a third of a second. At 0.5 the scale is 0.525,
    // at 0 it is down to smallest.
    timer = std::max(timer - time * shrinking, 0.0f);
    setPivotScale(timer * (1 - smallest) + smallest);
    if (timer > 0) return;
    logInfo("MoveCross");
    anim->play("Idle");
    SetState(AIState::TeleportIn);
    sound("KnightTeleportMovement");
    // Starts the flight away from the player. TeleportIn does nothing until it ends and Respawn is
    // called.
    teleporterCross->TeleportAway(playerPosition());
}

void KnightBoss::Respawn() {
    logInfo("Teleport back in");
    timer = 2;
    finishTeleport = true;
    teleportTween = 1;
    sound("KnightTeleportEnd");
}

void KnightBoss::regrow(float time) {
    constexpr float pace = 2, brightest = 5;
    if (!finishTeleport) return;
    // First he grows for half a second while the timer is held at 1; then it runs out in another
    // half and takes the glow down from 5. At a tween of 0.4 the scale is 0.62.
    if (timer > 0 && teleportTween > 0) {
        teleportTween -= pace * time;
        setPivotScale(std::min((1 - teleportTween) * (1 - smallest) + smallest, 1.0f));
        timer = 1;
    }
    if (teleportTween <= 0) knightDmg->overrideGlow = timer * brightest;
    timer -= pace * time;
    if (timer > 0) return;
    finishTeleport = false;
    // Out of the cross first: the laser state places its aim from his final pose, and its timer
    // runs only while isInCross is false.
    leaveCross();
    SetState(AIState::Laser);
}

void KnightBoss::leaveCross() {
    constexpr float crossOffset = 90;
    knightDmg->overrideGlow = 0;
    // Outside the cross only the glow needs clearing; the rest would put him under an old parent.
    if (!std::exchange(isInCross, false)) return;
    setPivotScale(1);
    // Reparented before the cross goes off below, as the pivot he hangs from belongs to the cross.
    object().setParent(oldParent.get());
    headCross->setOn(true);
    // The flight has turned him with the cross. A helmet cross at 180 gives him a yaw of 270.
    currentAngle = headCross->eulerAngles().y + crossOffset;
    teleporterCross->object().setOn(false);
    const Vec3 here = object().position();
    object().setPose({here.x, floorY, here.z}, turnAbout(axis::up, currentAngle));
    body->isKinematic = false;
}

// --- His blows

void KnightBoss::StartLaser() {
    if (startedFight) laserBeam->StartLaser();
}

void KnightBoss::StartSlam() { sound("KnightBeginSlam"); }

void KnightBoss::SlamImpact() {
    constexpr float ahead = 4;  // of his feet, as his fists
    ScreenShake::ShakeXY(20, 60, 16, 0);
    sound("KnightSlamHit");
    const Vec3 place = object().position() + object().forward() * ahead;
    spawn(slamPrefab, {place.x, floorY, place.z}, fromEuler({-90, 0, 0}));
    SetState(AIState::DecideAttack);
}

void KnightBoss::StartSwing() {
    impactCounter = 0;
    sound("KnightBeginSwing");
}

void KnightBoss::SwipeImpact(int hand) {
    // StartSwing sets the count back, so a swing with several impacts sounds just once.
    if (impactCounter++ == 0) sound("KnightSwingHit");
    ScreenShake::ShakeXY(20, 60, 16, 0);
    // Keeps sweep() running from onFrame until EndSwipe clears it, although the state moves on
    // below.
    swipeAttack = hand;
    sweep();
    SetState(AIState::DecideAttack);
}

/// His hand scrapes over the ground until his clip says that it has swung out.
void KnightBoss::sweep() {
    constexpr float sideways = 45;
    ScreenShake::ShakeXY(10, 30, 10, 0);
    const Ref<SceneObject>& hand = swipeAttack == 2 ? rightHand : leftHand;
    if (swipeAttack > 2 || !hand) return;
    emitAt(*hand, swipeAttack == 2 ? sideways : -sideways);
    tryDamage(*hand);
}

void KnightBoss::tryDamage(const SceneObject& hand) const {
    constexpr float radius = 5, inwards = 2;
    const Vec3 here = object().position();
    // The centre of the blow lies 2 nearer to him than the hand. With the hand 10 away, it reaches
    // from 3 to 13 along that line.
    const Vec3 place = moveTowards(hand.position(), here, inwards);
    Damageable* player =
        PlayerGlobal::instance ? PlayerGlobal::instance->object().get<Damageable>() : nullptr;
    if (player && distance(playerPosition(), place) < radius)
        player->ReceiveDamage({.poise = 5, .from = here, .at = hand.position(), .force = 2});
}

void KnightBoss::emitAt(const SceneObject& hand, float sparkYaw) const {
    const Vec3 place = hand.position();
    emitDust(place, 10);
    const float yaw = heading(place - object().position()) + sparkYaw;
    sparkParticles->object().setPose({place.x, floorY, place.z}, fromEuler({-30, yaw, 0}));
    sparkParticles->emit(5);
}

void KnightBoss::emitDust(Vec3 place, int count) const {
    dustParticles->object().setPosition({place.x, floorY, place.z});
    dustParticles->emit(count);
}

void KnightBoss::RevertPose(int) { sound("KnightRevertPose"); }

void KnightBoss::DropToKnee() { ScreenShake::ShakeXY(4, 8, 8, 0); }
void KnightBoss::CorpseSlam() { ScreenShake::ShakeXY(2, 30, 20, 0); }
