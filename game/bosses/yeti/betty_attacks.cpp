// The yeti's blows, leaps and rolls.
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/bullet.h"
#include "game/actors/movement/character_movement_control.h"
#include "game/actors/strike.h"
#include "game/bosses/yeti/betty.h"
#include "game/bosses/yeti/icicle.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

namespace {

using RumbleCurve = RumbleShake::RumbleCurve;

const Quat upwards = fromEuler({-90, 0, 0});  // an impact's forward axis is the ground's normal
constexpr float aheadOfHer = 2;
constexpr float leapLength = 12;

}  // namespace

void Betty::land(const Ref<SceneObject>& impact, Vec3 place, float scale) const {
    // Only x and z of the place count; the height comes from the arena floor, so the position of a
    // raised hand can be passed as it is.
    if (const auto made = spawn(impact, onFloor(place), upwards))
        made->setLocalScale(made->localScale() * scale);
}

void Betty::strike(Vec3 place) const {
    constexpr float radius = 4;
    // Hits the tagged player within 4 units and passes over everything else in reach. Sweeps and
    // rolls call this in each step, so the struck area travels with the hand or the hitbox.
    for (const Strike::Target& one : Strike(place, radius, axis::up, 0.1f))
        if (one->object().tag == "Player")
            one->ReceiveDamage({.from = object().position(), .at = place});
}

// --- Punches, and swipes at who stands beside her

Move Betty::punch() {
    // Both are settled once, before the clip starts: the animator and the move must agree on the
    // same blow even if the player moves meanwhile.
    const bool inFront = isInFront(), right = dot(flat(toPlayer()), object().right()) > 0;
    // Changes hands with each attack, swipes included, although a swipe takes its hand from right
    // instead.
    rightHand = !rightHand;
    didSwipe = !inFront;
    anim->setBool("infront", inFront);
    anim->setBool("right", right);
    anim->setBool("right_hand", rightHand);
    trigger("punch");
    sound("BettyPrepPunch");
    if (inFront)
        co_await slam();
    else
        co_await swipe(right);
    SetState(BetweenPunches);
}

Move Betty::slam() {
    co_await clip("Anim_PunchDrop");
    // She follows the player for half a second only; after that the punch is committed and can be
    // sidestepped.
    co_await aimUntil("Anim_PunchSlam", 5, 0.5f);
    ScreenShake::ShakeXY(4, 30, 12, 0);
    rumble(1, 0.2f);
    land(smallImpactPrefab, rightHand ? rightHandPos : leftHandPos);
    sound("BettyPunch");
}

Move Betty::swipe(bool right) {
    constexpr float turning = 20;
    // Runs in each step from the start of the swipe until its sparks end, so harm follows the
    // hand's whole path. Until the impact call she also turns with the player, afterwards no
    // longer.
    const auto sweep = [&] {
        strike(right ? rightHandPos : leftHandPos);
        scrape(right);
    };
    co_await clip("Anim_StartSlash");
    scrape(right);
    co_await aimUntil("Anim_SwipeStart", turning);
    co_await clip("Anim_ImpactSlash", [&] {
        turnToPlayer(turning);
        sweep();
    });
    ScreenShake::ShakeXY(10, 10, 12, 0);
    rumble(0.8f, 0.1f);
    sound("BettySwing");
    co_await clip("Anim_EndSlashSparks", sweep);
    co_await clip("Anim_EndSlash");
}

/// Sparks fly where her hand goes over the ground.
void Betty::scrape(bool right) const {
    constexpr float sparksPerSecond = 500, sideways = 45;
    const Vec3 hand = right ? rightHandPos : leftHandPos, here = object().position();
    const float yaw = heading(hand - here) + (right ? sideways : -sideways);
    if (sparkParticles) {
        // Placed under the hand but at her own height, since the hand itself may be above the
        // ground.
        sparkParticles->object().setPose({hand.x, here.y, hand.z}, fromEuler({-30, yaw, 0}));
        // Scaled by the step: at 0.02 seconds this is 10 sparks. The fraction is dropped.
        sparkParticles->emit(int(sparksPerSecond * Clock::stepTime));
    }
    ScreenShake::ShakeXY(10, 30, 10, 0);
    rumble(0.6f, 0.2f);
}

Move Betty::betweenPunches() {
    // Compares the count before lowering it: 3 becomes 2 and is not the last, 1 becomes 0 and is.
    // The last punch gets the longer pause, and afterPunch then sees 0 and leaps.
    const bool wasLast = attackCounter-- <= 1;
    co_await wait(wasLast ? timeBetweenMeleeLastAttacks : timeBetweenMeleeAttacks);
    afterPunch();
}

// --- Leaps

Move Betty::leapAtPlayer() {
    throwCount = 0;
    // The leap after the opening punches takes this from 0 to -1, which is why the tests ask for
    // <= 0.
    --attackBlockCounter;
    trigger("doublepunch");
    // The landing point is fixed before she leaves the ground, so the player can still run out of
    // it; turning in the air changes only where she faces.
    aimLeap(playerPosition(), leapLength);
    jumpTime = 0.75f;
    co_await clip("Anim_PunchJump");
    setInAir(true);
    sound("BettyBigJump");

    co_await aimUntil("Anim_DoublePunchSlam", 3, 0.5f);
    ScreenShake::ShakeXY(6, 40, 12, 0);
    rumble(1, 0.25f);
    // Halfway between her two fists, as both come down together.
    land(impactPrefab, (leftHandPos + rightHandPos) * 0.5f, 0.9f);
    sound("BettyBigJumpLand");
    setInAir(false);
    bigImpact();

    co_await clip("Anim_DoublePunchEnd");
    if (attackBlockCounter <= 0)
        SetState(AIState::DecideAttack);
    else
        startPunches();
}

Move Betty::hopAway() {
    constexpr float hopBack = 15, speed = 35;
    const Vec3 back = object().position() - unit(flat(toPlayer())) * hopBack;
    // Only the direction of back counts; the goal lies on the circle of roomSize. On one axis,
    // with her at -8 and the player at -12, back is 7 and the goal 12; that is 20 away, so
    // leapLength cuts the hop and she lands at 4.
    co_await hopTo(centre() + unit(flat(back - centre())) * roomSize, leapLength, speed);
    // No rolls are left if a swipe sent her here before chooseAttack had granted any; then she
    // roars.
    SetState(rollCount <= 0 ? Roar : CurlUp);
}

Move Betty::hopToCentre() {
    constexpr float speed = 25, betweenSmashes = 15;
    // Set before the hop, so that a hop that is broken off doesn't lead straight back to the same
    // choice.
    smashFloorTimer = betweenSmashes;
    co_await hopTo(centre(), physics::endless, speed);
    SetState(DrumOnFloor);
}

Move Betty::hopTo(Vec3 place, float longest, float speed) {
    constexpr float leastTime = 0.1f, mostTime = 2;
    trigger("backstep");
    aimLeap(place, longest);
    // The time follows from the real length of the hop: 12 units at 35 a second take about 0.34
    // seconds. The lower limit also keeps fly() from dividing by zero when she already stands at
    // the goal.
    jumpTime = std::clamp(distance(jumpStartPos, jumpEndPos) / speed, leastTime, mostTime);
    // This move never sets isInAir itself; that is left to the clip's call of setInAir, without
    // which fly() would not carry her.
    co_await clip("Anim_HopInAir");
    sound("BettySmallJump");
    co_await aimUntil("Anim_HopLand", 10);
    setInAir(false);
    ScreenShake::ShakeXY(4, 20, 8, 0);
    rumble(0.8f, 0.15f);
    sound("BettyLand");
    bigImpact();
}

// --- The roll from wall to wall

Move Betty::curlUp() {
    // Counted before the roll, so what catchBreath sees later is the number still to come: 2, 1,
    // then 0.
    --rollCount;
    trigger("megadash");
    co_await clip("Anim_JumpSpin");
    setInAir(true);
    sound("BettyPrepRoll");
    co_await aimUntil("Anim_SpinStartLand", 5);
    setInAir(false);
    ScreenShake::ShakeXY(6, 24, 12, 0);
    rumble(0.8f, 0.2f);
    land(impactPrefab, object().position() + object().forward() * aheadOfHer);
    SetState(Roll);
}

Move Betty::roll() {
    constexpr float turning = 10, rumbleTime = 0.1f, rumbleRange = 30;
    // Taken once: she rolls in a straight line and does not follow the player.
    dashVector = unit(flat(toPlayer()));
    rollerDustParticles->ratePerUnit = 2;
    // With a wall already in front of her the loop is skipped and she crashes at once.
    while (!isWallAhead()) {
        strike(rollingHitbox->position());
        // Needed in each step, because onStep sets her speed to zero before the move goes on.
        body->setVelocity(dashVector * dashSpeed);
        ScreenShake::Shake(4, 5, 0);
        rumbleFrom(object().position(), 0.3f, rumbleTime, rumbleRange, RumbleCurve::Constant);
        control->UpdateRotation(turning * Clock::stepTime, dashVector, 0);
        co_await nextStep;
    }
    rollerDustParticles->ratePerUnit = 0;
    SetState(AIState::Stunned);
}

Move Betty::crash() {
    constexpr float bounce = 10, wall = 3, rumbleRange = 45;
    trigger("endmegadash");
    spawn(impactPrefab, object().position() + dashVector * wall + axis::up * wall,
          lookAlong(-dashVector));
    ScreenShake::ShakeVector({dashVector.x, dashVector.y}, 30, 12, -1);
    rumbleFrom(object().position(), 1, 0.25f, rumbleRange, RumbleCurve::Fast);
    sound("BettyRollHit");
    // The way back has to be aimed before setInAir(true), or fly() would start along the previous
    // leap.
    aimLeap(object().position() - dashVector * bounce, bounce);
    jumpTime = 0.75f;
    setInAir(true);

    co_await aimUntil("Anim_MegaDashCollideEnd", 5);
    setInAir(false);
    ScreenShake::ShakeXY(4, 40, 12, 0);
    rumble(0.8f, 0.2f);
    land(impactPrefab, object().position() + object().forward() * aheadOfHer);
    sound("BettyRollLand");
    bigImpact();
    SetState(AIState::Wait);
}

/// After a roll and after a throw.
Move Betty::catchBreath() {
    // The state before this one tells a crash from a throw: after a throw rollCount may still be
    // 3, but those rolls have to wait for chooseAttack.
    const bool rollsOn = oldState == AIState::Stunned && rollCount > 0;
    co_await wait(0.5f);
    SetState(rollsOn ? CurlUp : AIState::DecideAttack);
}

// --- Her roar, and how she drums on the floor

Move Betty::roar() {
    trigger("roar");
    sound("BettyPrepBigPunch");
    co_await clip("Anim_RoarSlam");
    ScreenShake::ShakeXY(6, 30, 10, 0);
    rumble(0.6f, 0.1f);
    // The shout itself is not part of this move; the clip calls Anim_RoarShout.
    co_await clip("Anim_RoarEnd");
    SetState(AIState::DecideAttack);
}

void Betty::Anim_RoarShout() {
    sound("BettyRoar");
    ScreenShake::Shake(10, 40, 0);
    rumble(0.8f, 0.4f, RumbleCurve::Slow);
    if (shoutLines) shoutLines->Emit(0.5f);
}

Move Betty::drum() {
    trigger("megaslam");
    // Only waits for the clip to end; the blows arrive through Anim_FistSlam, which the clip
    // calls.
    co_await clip("Anim_EndAnger");
    SetState(AIState::DecideAttack);
}

void Betty::Anim_FistSlam(int hand) {
    // Each side is ruled out only by the other's number, so 1 is left, 2 is right and 0 is both.
    const bool left = hand != 2, right = hand != 1;
    ScreenShake::ShakeXY(6, 40, 10, 0);
    setInAir(false);
    if (left) land(smallImpactPrefab, leftHandPos);
    if (right) land(smallImpactPrefab, rightHandPos);
    sound(left && right ? "BettyBigPunch" : "BettyDrummingSlam");
    rumble(0.8f, 0.2f);
    bigImpact();
}

// --- Snow and ice

Move Betty::throwSnow() {
    ++throwCount;
    trigger("throw");
    co_await clip("Anim_SpawnSnowball");
    sound("BettyPrepThrow");
    const Ref<Bullet> snowball =
        spawn(snowballPrefab, snowballBone->position(), noTurn, snowballBone.get());
    // Kinematic while it hangs from the bone, so that physics doesn't pull it out of her hand.
    if (Body* ball = snowball ? snowball->object().get<Body>() : nullptr) ball->isKinematic = true;

    co_await aimUntil("Anim_ThrowSnowball", 5);
    // Checked again, as the ball may have gone during the wait.
    if (snowball) {
        sound("BettyThrow");
        // Taken off the bone before it is shot, or it would go on moving with her hand.
        snowball->object().setParent(GameRoom::GetCurrentContents());
        if (auto* ball = snowball->object().get<Body>()) ball->isKinematic = false;
        // From her hand, which is beside her, to where she looks
        const Vec3 aim = object().position() + object().forward() * length(flat(toPlayer()));
        snowball->Shoot(unit(flat(aim - snowball->object().position())), 1);
    }
    SetState(AIState::Wait);
}

void Betty::bigImpact() {
    if (bossPhase == Phase::Three) spawnIcicle(2);
}

void Betty::spawnIcicle(int count) const {
    constexpr float nearest = 6, height = 200;
    if (!iciclePrefab || !roomCentre) return;
    for (int i = 0; i < count; ++i) {
        Vec3 way{chance().range(-1.0f, 1.0f), 0, chance().range(-1.0f, 1.0f)};
        // A vector of almost no length has no usable direction, so a fixed one takes its place.
        way = length(way) < 0.01f ? axis::right : unit(way);
        // The distance is drawn separately, from 6 up to roomSize, so no ice lands close to the
        // centre.
        const Vec3 place = roomCentre->position() + way * chance().range(nearest, roomSize);
        const Vec3 above = place + axis::up * height;
        const auto made =
            spawn(iciclePrefab, above, turnAbout(axis::up, chance().range(0.0f, 360.0f)),
                  GameRoom::GetCurrentContents());
        if (auto* icicle = made->get<Icicle>()) icicle->Fall(above, place);
    }
}
