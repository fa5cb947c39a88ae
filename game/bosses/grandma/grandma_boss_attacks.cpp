// What the grandmother throws, how she dashes, and what she does as a pot.
#include "engine/animation/animator.h"
#include "engine/physics/body.h"
#include "engine/render/particle_system.h"
#include "game/actors/player_global.h"
#include "game/ai/ai_look_at_ik.h"
#include "game/bosses/grandma/grandma_boss.h"
#include "game/bosses/grandma/grandma_helpers.h"
#include "game/bosses/grandma/grandma_pot.h"
#include "game/core/spawn_part.h"
#include "game/enemies/accessories/chaser_bullet.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/hurl_pot.h"

namespace {

constexpr float shotHeight = 0.5f;  // above the floor
// Shared by fillPool() and shootCannon(): measured from the pot's bottom bone along its up, so the
// muzzle tilts with the pot.
constexpr float muzzleLength = 4.5f;

struct ThrownPot {
    bool isMagic, atRoom;  // not at the player
};
struct Pair {
    ThrownPot right, left;
};
// throwTwo() goes through these in order, by doubleCounter modulo 3. First a bursting pot at the
// room and a magic one at the player, then two bursting ones at the player, then two magic ones at
// the room.
constexpr Pair pairs[] = {
    {{false, true}, {true, false}}, {{false, false}, {false, false}}, {{true, true}, {true, true}}};

}  // namespace

// --- Pots in her hands

Move GrandmaBoss::throwPots() {
    // With throwCounter at 0 and "double" still false, throws one and two are single. The second
    // raises the counter to 2 and sets "double", so three and four are double, and the fourth
    // leads to the dash instead of another teleport.
    constexpr int throwsUntilDash = 4;
    trigger("throw");
    takeYaw();
    if (anim->getBool("double"))
        co_await throwTwo();
    else
        co_await throwOne();
    if (++throwCounter > 1) setBool("double", true);
    SetState(throwCounter < throwsUntilDash ? AIState::PrepTeleport : AIState::PrepDash);
}

// The kind alternates through lastThrown, which outlives the move: it starts false, so the first
// single pot bursts, the second is magic, and so on.
Move GrandmaBoss::throwOne() {
    co_await clip("Anim_SpawnPotInHand", [&] { circlePlayer(); });
    potList.clear();
    spawnPot(right, potHand, lastThrown);
    lastThrown = !lastThrown;
    sound("GrandmaBoss_PotAppear");
    co_await clip("Anim_ThrowPot", [&] { circlePlayer(); });
    throwPot(right, false);
}

Move GrandmaBoss::throwTwo() {
    co_await clip("Anim_PotAppearDouble", [&] { circlePlayer(); });
    const Pair& pair = pairs[std::size_t(doubleCounter++) % std::size(pairs)];
    // Cleared once for both hands, because spawnPot() appends. Clearing it again before the left
    // pot would drop the right one from the list.
    potList.clear();
    spawnPot(right, potHand, pair.right.isMagic);
    spawnPot(left, potHandLeft, pair.left.isMagic);
    sound("GrandmaBoss_PotAppear");
    co_await clip("Anim_DoubleThrow", [&] { circlePlayer(); });
    throwPot(right, pair.right.atRoom);
    // The same clip event is awaited twice: its first arrival releases the right pot, its second
    // the left.
    co_await clip("Anim_DoubleThrow", [&] { circlePlayer(); });
    throwPot(left, pair.left.atRoom);
}

// Fills the hand and leaves the pot there until throwPot() empties it. Without a place or a
// spawned object the hand is left as it was. The puff becomes a child of the pot, so it moves
// along with it.
void GrandmaBoss::spawnPot(Ref<HurlPot>& hand, const Ref<SceneObject>& place, bool isMagic) {
    if (!place) return;
    const Ref<SceneObject> made =
        spawn(isMagic ? pot_MagicPrefab : pot_explodePrefab, place->position(), place->rotation());
    if (!made) return;
    hand = made->get<HurlPot>();
    potList.push_back(made);
    const Ref<SceneObject> puff =
        spawn(isMagic ? poofPrefabGreen : poofPrefab, place->position() + axis::up);
    if (puff) puff->setParent(made.get());
}

// A held pot is no child of the hand. Its pose is copied here each time, for as long as right or
// left refers to it.
void GrandmaBoss::onLateFrame() {
    const auto hold = [](const Ref<HurlPot>& pot, const Ref<SceneObject>& hand) {
        if (pot && hand) pot->object().setPose(hand->position(), hand->rotation());
    };
    hold(right, potHand);
    hold(left, potHandLeft);
}

void GrandmaBoss::throwPot(Ref<HurlPot>& hand, bool atRoom) {
    constexpr float scatter = 5;
    stiffenSkirt(true);
    // The hand must be emptied before the throw, or onLateFrame() would keep pulling the flying
    // pot back to it. An empty hand still stiffens the skirt but throws nothing.
    const Ref<HurlPot> pot = std::exchange(hand, nullptr);
    if (!pot) return;
    Vec3 target = playerPosition();
    // Lands anywhere in a square of 10 by 10 units around the centre, at the centre's own height.
    if (atRoom)
        target = (roomCentre ? roomCentre->position() : spawnPoint) +
                 Vec3(chance().range(-scatter, scatter), 0, chance().range(-scatter, scatter));
    GameRoom* room = GameRoom::currentRoom.get();
    pot->object().setParent(room ? &room->object() : nullptr);
    pot->ThrowAt(target);
}

// --- The volley of ghosts

Move GrandmaBoss::volley() {
    constexpr int shots = 3;
    constexpr float bowing = 2, rest = 0.5f;
    targetLookIkWeight = 0;
    // Her look drops at once to 40 percent, say from 1 to 0.4, and then fades towards the target
    // of 0 while the clip tenses. Anim_IKOn() sets the target back to 1.
    lookIkWeight *= 0.4f;
    trigger("shootsqueeze");
    co_await clip("Anim_TenseShoot", [&] {
        lookIkWeight = blend(lookIkWeight, targetLookIkWeight, bowing * Clock::stepTime);
    });
    for (int number = 1; number <= shots; ++number) {
        co_await wait(timeBetweenShots);
        shootGhost(number);
    }
    co_await wait(rest);
    SetState(ThrowPots);
}

/// The later ones wait longer where they come down.
void GrandmaBoss::shootGhost(int number) {
    constexpr float power = 3;
    const Vec3 mouth = potExternalBone->position() + axis::up;
    const Ref<SceneObject> shot =
        spawn(bulletPrefab, mouth, noTurn, GameRoom::GetCurrentContents());
    // The prefab decides the kind of shot: a ghost goes up first and gets its place with a delay,
    // a pot is thrown straight there. A drop point is used up only when one of the two was really
    // spawned.
    if (auto* ghost = shot ? shot->get<ChaserBullet>() : nullptr) {
        ghost->ShootUp(object().position(), power);
        ghost->SetTargetPos(nextDropPoint(), float(number));
    } else if (auto* pot = shot ? shot->get<HurlPot>() : nullptr) {
        pot->ThrowAt(nextDropPoint());
    }
    ScreenShake::Recoil(axis::up, 5, 12);
    sound("PotMimicFire");
}

Vec3 GrandmaBoss::nextDropPoint() {
    const Vec3 centre = roomCentre ? roomCentre->position() : spawnPoint;
    if (dropPoints.empty()) return centre;
    // Advanced before use and kept between volleys. From 0 with four points the shots go to 1, 2,
    // 3, and the next volley goes on with 0.
    dropIndex = (dropIndex + 1) % dropPoints.size();
    return centre + dropPoints[dropIndex];
}

// --- The dash

Move GrandmaBoss::spinUp() {
    stiffenSkirt(true);
    trigger("spin");
    dashPushPower = 0;
    // The push already builds up while she spins on the spot, so the dash begins with whatever
    // power was reached here.
    co_await clip("Anim_DashPrepped", [&] { shove(); });
    SetState(AIState::Dash);
}

// The position comes from the share of 1.5 seconds, not from a speed. The first half runs in the
// loop, the second only while Anim_FinishedDash is awaited, so that event also ends the movement
// and the shots.
Move GrandmaBoss::dash() {
    constexpr float dashTime = 1.5f, half = 0.5f, halfTurn = 180;
    const Vec3 start = object().position();
    // Kept because rush() turns her all the time, while the fan of shots has to stay fixed to the
    // yaw she started with.
    const float startYaw = angle;
    float share = 0, fan = 0;  // of the way; degrees between her way and her last shots
    const auto rush = [&] {
        turnToward(start);
        if (share < 1) {
            share += Clock::stepTime / dashTime;
            body->moveTo(start + dashVector * dashCurve(share));
        }
        // Last phase only, and at most one pair a step. A curve value of 0.25 gives 45 degrees:
        // pairs at 20 and 40 follow in two steps, then it waits. At a value of 1 the last pair is
        // at 160.
        if (currentPhase == 2 && fan < spiralCurve(share) * halfTurn - spiralShotArc) {
            fan += spiralShotArc;
            shootPair(startYaw, fan);
        }
        shove();
    };
    dashVector = randomRingPoint() - start;
    setBool("endanim", false);
    while (share < half) {
        co_await nextStep;
        rush();
    }
    trigger("endanim");
    co_await clip("Anim_FinishedDash", rush);
    stiffenSkirt(false);
    SetState(GoToCentre);
}

/// Shards and the player make way.
void GrandmaBoss::shove() {
    constexpr float strongest = 15, growth = 7.5f;
    // From 0 it takes two seconds to reach 15. The limit is tested before adding, so the power can
    // end up to one step's growth above it.
    if (dashPushPower < strongest) dashPushPower += growth * Clock::stepTime;
    GrandmaPot::Push(object().position(), unit(dashVector), dashPushPower);
}

/// Of a fan that opens from behind her to before her.
void GrandmaBoss::shootPair(float yaw, float apart) {
    constexpr float quarterTurn = 90, ahead = 4;
    for (const float side : {1.0f, -1.0f}) {
        const Vec3 way = turnAbout(axis::up, yaw + quarterTurn + side * apart) * axis::right;
        // The offset along the dash keeps her from running into her own shots. One that flies with
        // the dash starts 8 units ahead, one to the side about 5.7 away, and one straight back
        // starts at her own position.
        shootLevel(object().position() + (way + unit(dashVector)) * ahead, way);
    }
}

// The height of the given point is ignored: all these shots fly just above the room's floor. They
// are spawned anew and don't come from the cannon's pool.
void GrandmaBoss::shootLevel(Vec3 from, Vec3 way) {
    from.y = (roomCentre ? roomCentre->position() : spawnPoint).y + shotHeight;
    if (auto* bullet = spawnPart<Bullet>(mageBulletPrefab, from)) bullet->Shoot(way, 1);
}

// --- She becomes a pot

Move GrandmaBoss::goToCentre() {
    constexpr float drifting = 1, nearerCentre = 0.8f, braking = 0.9f;
    takeYaw();
    setBool("endanim", false);
    // Both start over here, so the next round counts its four throws from zero and begins again
    // with the first pair.
    throwCounter = doubleCounter = 0;
    for (float left = drifting; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        if (roomCentre) turnToward(roomCentre->position());
        orbit(0, nearerCentre, braking);
    }
    SetState(IntoPot);
}

Move GrandmaBoss::becomePot() {
    setBool("pot", true);
    co_await clip("Anim_LandIntoPot");
    if (currentPhase == 2) shootRing();
    Anim_HitShake(1);
    rumble(0.8f, 0.2f);
    co_await clip("Anim_FinishedPotTransform");
    // Brings her object to where the clip has left the pot, since the landings and their pulse are
    // placed by the object's position.
    object().setPosition(potExternalBone->position() + potBoneoffset);
    SetState(ChaseAsPot);
}

void GrandmaBoss::shootRing() {
    constexpr int shots = 8;
    constexpr float aroundIt = 3, fullTurn = 360;
    for (int i = 0; i < shots; ++i) {
        // Eight shots 45 degrees apart, counted from her own yaw, so the ring turns with her.
        const Vec3 way = turnAbout(axis::up, angle + fullTurn * float(i) / shots) * axis::right;
        shootLevel(potBone->position() + way * aroundIt, way);
    }
}

Move GrandmaBoss::hopAfterPlayer() {
    constexpr float asPot = 5, turning = 2;
    // The five seconds include the clip in which the face comes out. If that takes them all, she
    // goes on to the cannon without a hop.
    float left = asPot;
    hopAir = false;  // fire may have met her there the last time
    setBool("faceout", true);
    co_await clip("Anim_FaceOut", [&] { countDown(left, Clock::stepTime); });
    setBool("hop", true);
    for (; left > 0; countDown(left, Clock::stepTime)) {
        co_await nextStep;
        // She can turn only on the ground, so the direction of a hop is settled when she takes
        // off.
        if (!hopAir) turnToward(playerPosition(), turning);
    }
    setBool("hop", false);
    setBool("faceout", false);
    trigger("potcannon");
    SetState(AimCannon);
}

// Nonzero marks the take-off and only sets the flag that stops her turning. Zero is the landing,
// with its shake, impact and push on what lies around.
void GrandmaBoss::Anim_PotHop(int takesOff) {
    constexpr float pulse = 20;
    hopAir = takesOff != 0;
    if (hopAir) return;
    const Vec3 here = object().position();
    ScreenShake::ShakeXY(4, 20, 10, 0, &object());
    rumble(0.6f, 0.1f);
    spawn(potSlamImpactPrefab, here);
    GrandmaPot::Pulse(here, pulse);
    sound("GrandmaBoss_PotLand");
}

void GrandmaBoss::Anim_TransformIntoPot() {
    poof(centreBone);
    object().setOn(false);
}

void GrandmaBoss::Anim_HitShake(float strength) {
    constexpr float power = 12;
    ScreenShake::ShakeXY(power / 2, power * strength, int(power * strength), 0);
}

void GrandmaBoss::leavePot() {
    setBool("pot", false);
    poof(potExternalBone);
    Anim_Visible(0);
    SetState(AIState::TeleportIn);
}

// --- The cannon

void GrandmaBoss::fillPool() {
    if (!mageBulletPrefab) return;
    const Vec3 muzzle = potExternalBone->position() + potExternalBone->up() * muzzleLength;
    for (int i = 0; i < maxBullets; ++i) {
        const Ref<SceneObject> made = spawn(mageBulletPrefab, muzzle);
        auto* shot = made->get<GrandmaBullet>();
        // A prefab without a GrandmaBullet leaves the pool empty, and shootCannon() then does
        // nothing at all.
        if (!shot) return made->destroy();
        // Makes the bullet switch itself off when its time is up instead of destroying itself.
        // Being off is what marks it as free for shootCannon().
        shot->pooled = true;
        shot->PreSpawn();
        shot->externalParticles = bulletParticles;
        made->setOn(false);
        bulletList.push_back(shot);
    }
}

Move GrandmaBoss::shootAround() {
    constexpr float shootingTime = 8, turns = 3 * 360;
    co_await clip("Anim_CannonMode");
    cannonMode = true;
    float share = 0, lastShot = 0;  // of the time; degrees
    while (share < 1) {
        co_await nextStep;
        share += Clock::stepTime / shootingTime;
        const float turned = spinCurve(share) * turns;
        // One shot a step at most, each 15 degrees further by default. If the curve ends at
        // exactly 1, the 1080 degrees give 71 shots, because the comparison is strict; a pool of
        // 80 covers that without reuse.
        if (turned - lastShot > angleBetweenBullets) {
            if (lastShot == 0) sound("GrandmaBoss_PotFire");
            lastShot += angleBetweenBullets;
            shootCannon();
        }
        // turned is the whole turn since the start, not this step's part, so it is added to an
        // angle that stays as it was.
        showYaw(angle + turned);
    }
    cannonMode = false;
    trigger("endanim");
    co_await clip("Anim_Pot_FullTransform");
    leavePot();
}

/// A shot that still flies isn't fired again.
void GrandmaBoss::shootCannon() {
    constexpr float kick = 0.25f;
    if (bulletList.empty()) return;
    const Ref<GrandmaBullet>& shot = bulletList[bulletIndex];
    if (shot && !shot->object().isOn()) {
        const Vec3 up = potExternalBone->up();
        shot->object().setOn(true);
        shot->object().setPosition(potExternalBone->position() + up * muzzleLength);
        shot->Shoot(flat(up), 1);
    }
    // Moves on even when the bullet was still flying. That shot is left out, but the kick and the
    // recoil still happen, so the rhythm stays.
    bulletIndex = (bulletIndex + 1) % bulletList.size();
    const Vec3 ahead = object().forward();
    // At 15 degrees a shot, 24 kicks make a full circle and nearly cancel out, so she ends close
    // to where she began.
    object().setPosition(object().position() + ahead * kick);
    ScreenShake::Recoil(ahead, 3, 2);
}

// --- The pot that is left of her

void GrandmaBoss::Anim_DeadPotDroppedBounce(float strength) {
    ScreenShake::ShakeXY(4 * strength, 16 * strength, 16, 0);
    // The flag is set by the first bounce, so later ones shake and rumble without the sound.
    if (!std::exchange(playedDeathDropSound, true)) sound("GrandmaBoss_Death_PotHitFloor");
    rumble(0.6f * strength, 0.1f);
}
