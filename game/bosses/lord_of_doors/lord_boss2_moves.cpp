// What the lord of doors does in his gauntlet.
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/player_global.h"
#include "game/bosses/lord_of_doors/bullknocker.h"
#include "game/bosses/lord_of_doors/lord_boss2.h"
#include "game/bosses/lord_of_doors/lord_camera.h"
#include "game/bosses/lord_of_doors/lord_roller.h"
#include "game/bosses/lord_of_doors/mega_sphere.h"
#include "game/bosses/lord_of_doors/shooter_door.h"
#include "game/bosses/redeemer/redeemer_laser.h"
#include "game/bosses/silent_servant/silence_effect.h"
#include "game/core/globals.h"
#include "game/core/screen_fade.h"
#include "game/input_camera/screen_shake.h"

namespace {

LayerMask solidLayers() { return Globals::instance ? Globals::instance->solidLayers : LayerMask(); }

}  // namespace

void LodBoss2::setIkOn(bool on) { on ? look(6, 1) : look(4, 0); }

// --- His fists

void LodBoss2::Anim_Jump(int number) {
    constexpr std::string_view sounds[] = {"Lord_PrepSlam1", "Lord_PrepSlam2", "Lord_PrepSlam3"};
    setIkOn(false);
    startLeap(jumpTarget(true));
    // Numbers outside 1 to 3 leap without a sound.
    if (number >= 1 && number <= int(std::size(sounds))) sound(sounds[number - 1]);
}

void LodBoss2::Anim_SlamImpact(int hand) {
    slam(hand);
    rumble(0.8f, 0.15f);
    sound("Lord_Slam");
}

void LodBoss2::Anim_LandSlamImpact() {
    logInfo("Anim_LandSlamImpact");
    slam(both);
    rumble(0.8f, 0.1f, 45);
    sound("Lord_Slam");
}

void LodBoss2::Anim_EndMeleeChain() {
    look(4, 1);
    // NextPhase can start the laser in the middle of a chain. The end of that chain's clip must
    // not take him out of it.
    if (state == LaserRun) return;
    // With no time left, act decides on its next step; anything still on the timer would hold him
    // up.
    timer = 0;
    SetState(AIState::DecideAttack);
}

void LodBoss2::Anim_Backswing_End() {
    timer = 0;
    SetState(AIState::DecideAttack);
    look(4, 1);
}

/// To the player, but over no gap.
Vec3 LodBoss2::jumpTarget(bool overGround) const {
    constexpr int parts = 5;
    constexpr float depth = 4;
    logInfo("LOD Jump: ", overGround ? "True" : "False");
    if (!overGround) return insideRoom(playerPosition());
    const Vec3 here = object().position();
    Vec3 target = here;
    // Tries four points, at one to four fifths of the way, and keeps the last one before a gap.
    // With the player 10 away these are at 2, 4, 6 and 8: a gap at 6 stops him at 4, and with none
    // he lands at 8. If the first point has no ground, he stays where he is.
    for (int i = 1; i < parts; ++i) {
        const Vec3 point = blend(here, playerPosition(), float(i) / parts);
        // Starting one above the point and reaching 4 down, the ray accepts ground up to 3 below
        // it.
        if (!physics::ray(point + axis::up, -axis::up, depth, solidLayers())) break;
        target = point;
    }
    return insideRoom(target);
}

Vec3 LodBoss2::insideRoom(Vec3 place) const {
    if (roomCentreJumpLimiter <= 0 || !roomCentre) return place;
    const Vec3 centre = roomCentre->position(), way = place - centre;
    // A place too far out is drawn back along its line to the centre: with a limit of 10, one at
    // 25 becomes the one at 10. Height counts towards the distance as well.
    return length(way) > roomCentreJumpLimiter ? centre + unit(way) * roomCentreJumpLimiter : place;
}

// --- Down again

std::optional<physics::Hit> LodBoss2::GroundBelow(Vec3 place) {
    // Starts one unit higher, so that ground is also found when he has sunk a little into it.
    return physics::ray(place + axis::up, -axis::up, 2, solidLayers(), physics::Triggers::ignore);
}

// His way down after the laser. The tween runs in seconds, and it is landOnGround that ends the
// state, not the end of the curve.
void LodBoss2::jumpDown(float time) {
    constexpr float height = 12;
    object().setPosition(blend(jumpStart, jumpEnd, jumpTween) +
                         axis::up * jumpCurve(jumpTween) * height);
    jumpTween += time;
    landOnGround();
}

void LodBoss2::fallAfterRoll() {
    constexpr float gravity = 2;  // speed gained a step
    // Works only because onStep leaves his velocity alone in Dash. EndRoll has set it to 0, so the
    // fall begins from rest.
    body->setVelocity(body->velocity() - axis::up * gravity);
    airAimPosNormal = unit(object().position() - playerPosition());
    faceAgainst(airAimPosNormal, 5);
    landOnGround();
}

// The common end of the jump and of the fall after a roll. Without ground he waits until
// dropFallbackTimer is up, and then lands at the height he has.
void LodBoss2::landOnGround() {
    const auto ground = GroundBelow(object().position());
    if (!ground && dropFallbackTimer > 0) return;
    logInfo("Land slam");
    if (ground) object().setPosition(ground->point);
    trigger("land_slam");
    // Set before the change, which is fine as enter gives neither of these states a timer: one
    // second until he leaves, or one and a half until he decides.
    timer = nextPhaseCalled ? 1 : 1.5f;
    SetState(nextPhaseCalled ? AIState::Transform : AIState::DecideAttack);
}

// --- Rolling

void LodBoss2::Anim_RollPrepped() {
    if (rollCooldown > 0 || state == AIState::Dash || !rollerLord) return;
    // If he is already leaving, this is refused, and the rolling form must not appear.
    if (!SetState(AIState::Dash)) return;
    rollCooldown = 1;
    sound("Lord_BettyRollPrep");
    // The silence goes along to the rolling form. He gives up his own hold on it, since he is
    // switched off just below and can't watch over it.
    rollerLord->TrackSilence(std::exchange(silenceEffect, nullptr).get());
    rollerLord->object().setPose(object().position(), object().rotation());
    object().setOn(false);
    rollerLord->object().setOn(true);
    logInfo("ROLL: Begin");
}

// He is still in Dash after this, so fallAfterRoll brings him down and landOnGround ends the
// state.
void LodBoss2::EndRoll() {
    body->setVelocity(Vec3(0));
    anim->play("LOD_BOSS_Land_Slam");
    sound("Lord_BettyRollEndLand");
    movement->AbsorbCurrentAngle();
    look(1, 0.5f);
    ScreenShake::ShakeXY(4, 20, 16, 0);
    rumble(0.8f, 0.3f, 45);
    setGlow(1);
}

// --- Hops

void LodBoss2::Anim_HopStart() {
    isHopping = true;
    hopTween = 0;
    hopStart = object().position();
    hopTarget = insideRoom(playerPosition());
    // The player may be in the air; the hop still has to end on the floor.
    if (roomCentre) hopTarget.y = roomCentre->position().y;
    startHopRot = object().rotation();
    const Vec3 way = unit(flat(hopTarget - hopStart));
    // A hop on the spot has no direction to look along, so he keeps the one he has.
    hopRotTarget = way == Vec3(0) ? startHopRot : lookAlong(way);
    sound("Lord_FrogJump");
}

void LodBoss2::hop(float time) {
    constexpr float falling = 0.5f, glowTime = 0.2f;
    if (!isHopping) return setGlow(glow - time / glowTime);
    setGlow(hopTween);
    const bool wasRising = hopTween <= falling;
    // A share of the whole hop: with 2 seconds in the air, half a second adds 0.25.
    hopTween += time / hopTimeInAir;
    object().setPose(
        blend(hopStart, hopTarget, hopTween) + axis::up * jumpCurve(hopTween) * hopHeight,
        blend(startHopRot, hopRotTarget, hopTurnCurve(hopTween)));
    movement->AbsorbCurrentAngle();
    // Comparing before and after lets the falling clip start once, in the frame that passes the
    // middle.
    if (wasRising && hopTween > falling) trigger("hop_fall");
    if (hopTween >= 1) endHop();
}

/// Three in a row.
void LodBoss2::endHop() {
    constexpr int before = 2;
    isHopping = false;
    // hopCount is 0, 1 and 2 at the end of the three hops, and the third one ends the row. The
    // shots below follow each of them.
    if (hopCount >= before) {
        trigger("hop_end");
        timer = 1;
        SetState(AIState::DecideAttack);
    } else {
        ++hopCount;
        trigger("hop_repeat");
    }
    fireFan();
}

void LodBoss2::Anim_HopSlam() {
    isHopping = false;
    // The last frame may have left him a little off the target, and the blow should land right on
    // it.
    object().setPosition(hopTarget);
    Anim_SlamImpact(both);
    sound("Lord_FrogJumpLand");
}

// enter starts the usual hop and sets hopCount to 0. So its trigger is cleared and the count set
// after SetState; at 3, endHop stops after this one hop.
void LodBoss2::EndRollDoOneHop() {
    constexpr int last = 3;
    SetState(HopAbout);
    setBool("hop", false);
    setBool("hop_fall", false);
    Anim_HopStart();
    anim->play("EndRollBounce");
    hopCount = last;
}

void LodBoss2::fireFan() {
    constexpr float aboveFloor = 2.5f, power = 2;
    if (spreadMaxBullets <= 0) return;
    logInfo("Shoot");
    Vec3 muzzle = object().position();
    // Measured from the floor of the room, not from his own height, which may still be that of the
    // hop.
    muzzle.y = (roomCentre ? roomCentre->position().y : muzzle.y) + aboveFloor;
    const Vec3 aim = unit(playerPosition() - muzzle);
    for (int i = 0; float(i) < spreadMaxBullets; ++i) {
        // Four shots over 60 degrees leave at -30, -15, 0 and 15 degrees from the line to the
        // player.
        const float angle = spreadAngle * (float(i) / spreadMaxBullets - 0.5f);
        const Ref<Bullet> shot = spawn(bulletPrefab, muzzle);
        sound("MageAttack");
        if (shot) shot->Shoot(turnAbout(axis::up, angle) * aim, power);
    }
}

// --- The great clap, and the one that slows the player

void LodBoss2::Anim_StartAoECharge() { aoeClapSphere->Begin(); }

void LodBoss2::Anim_AoEClap() {
    aoeClapSphere->Trigger();
    timer = 1.5f;
    SetState(AIState::DecideAttack);
}

void LodBoss2::Anim_Silent_Clap() {
    constexpr float opacity = 0.4f, slowed = 0.25f;
    if (const Ref<ScreenFade>& fader = ScreenFade::instance) {
        fader->fadeColor = mainColor.withAlpha(opacity);  // also while it is locked
        fader->FadeIn(1, true);
    }
    if (PlayerGlobal::instance) PlayerGlobal::instance->speedMultiplier = slowed;
    // The player stays at a quarter of the speed for this long. Then giveBackSpeed needs about
    // 0.56 seconds for the missing 0.75.
    tuningSpeedLockTimer = 3.5f;
    // Any earlier silence is let go first, or its handle would be overwritten and it could no
    // longer be ended from here.
    endSilence();
    silenceEffect = spawn(silenceEffectPrefab, object().position());
    if (silenceEffect) silenceEffect->color = mainColor;
    sound("ServantTuningForkSlam");
    afterClap = 1.5f;
}

void LodBoss2::giveBackSpeed() {
    constexpr float recovery = 0.75f;  // seconds
    float& speed = PlayerGlobal::instance->speedMultiplier;
    const float time = Clock::stepTime;
    if (tuningSpeedLockTimer > 0)
        countDown(tuningSpeedLockTimer, time);
    else
        speed = std::max(speed, std::min(speed + time / recovery, 1.0f));
    // Once the player has broken free, the wait is over, and the speed begins to come back on the
    // next step.
    if (brokeFree(silenceEffect, "LOD")) tuningSpeedLockTimer = 0;
}

void LodBoss2::endSilence() {
    if (silenceEffect) silenceEffect->Unlock();
    silenceEffect = nullptr;
}

// --- Snaps

void LodBoss2::Anim_FingerSnap() {
    logInfo("SNAP");
    openNextDoor();
    flashSnap();
    // act has no case for Defend, so he stays in it until a call from outside takes him on.
    SetState(AIState::Defend);
}

void LodBoss2::Anim_SpawnShooterDoor() {
    if (shooterDoorControl) shooterDoorControl->Anim_SpawnShooterDoor();
    timer = 1;
}

// --- He floats up, points at the player, and bulls burst out while he fires

void LodBoss2::startLaserRun() {
    if (thronePhase) bullThroneTimer = 0.75f;
    timer = 1.25f;
    // floatUp already asks for bulls on the way up. They have to wait until Anim_StartLaser sets
    // this again.
    fireBulls = inAir = false;
    look(4, 1);
    laserMoveStartPos = object().position();
    laserMoveTween = 0;
    followWithCamera(0.7f);
    if (trackingCam) trackingCam->ZoomOut();
    trigger(thronePhase ? "float_idle" : "float_spawn");
    sound("Lord_RisingFingerGuns");
    shuffleBulls();
}

void LodBoss2::Anim_EndFingerGuns() {
    if (thronePhase) Anim_StartLaser();
}

void LodBoss2::Anim_StartLaser() {
    // In the throne room both the clock and the clip come here; the second finds him in Laser
    // already and is turned away.
    if (!SetState(AIState::Laser)) return;
    theLaser->StartShoot();
    fireBulls = true;
}

void LodBoss2::floatUp(float time) {
    constexpr float rise = 1.5f, lift = 2, turning = 10;
    // Comes first, so that the bulls also run when there is no place for him to float to.
    releaseBulls(time);
    if (!laserShootPos) return;
    const Vec3 goal = laserShootPos->position() + axis::up * lift * laserMoveYCurve(laserMoveTween);
    // Halfway between the front of that place and the player: with the player 90 degrees to the
    // side, he turns about 45.
    const Vec3 front = unit(flat(laserShootPos->forward() + unit(flat(toPlayer()))));
    object().setPose(blend(laserMoveStartPos, goal, laserMoveCurve(laserMoveTween)),
                     lookAlong(flat(blend(object().forward(), front, time * turning))));
    laserMoveTween = std::min(laserMoveTween + time / rise, 1.0f);
    movement->AbsorbCurrentAngle();
}

void LodBoss2::releaseBulls(float time) {
    if (!fireBulls) return;
    if (bullTimer <= 0) {
        logInfo("BULL SPAWN: ", bullIndex, " max: ", randBullPosList.size());
        bullTimer = timeBetweenBulls;
        // Counts tries, not bulls: a call that brings none still brings the end of the laser
        // nearer.
        ++fireBullIndex;
        if (Bullknocker* bull = callBull()) bull->Trigger();
    }
    bullTimer -= time;
}

void LodBoss2::StopLaser() {
    logInfo("TRY STOP LASER");
    bullList.clear();
    fireBullIndex = bullIndex = 0;
    fireBulls = false;
    // The next laser therefore waits this long for its first bull, while the very first one, with
    // the timer at 0, has it at once.
    bullTimer = timeBetweenBulls;
    theLaser->StopAll();
    // A landing that is still waiting would play before he has even jumped; landOnGround sets it
    // anew when he is down.
    anim->clearTrigger("land_slam");
    trigger("end_laser");
    if (trackingCam) trackingCam->ResetZoom();
    setIkOn(false);
    SetState(AIState::Jump);
}
