// What the grandmother throws, how she dashes, and what she does as a pot.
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
constexpr float muzzleLength = 4.5f;

}  // namespace

// --- Pots in her hands

void GrandmaBoss::spawnPot(Hand& hand, const Ref<SceneObject>& place, bool isMagic) {
    if (!place) return;
    const Ref<SceneObject> made =
        spawn(isMagic ? pot_MagicPrefab : pot_explodePrefab, place->position(), place->rotation());
    if (!made) return;
    hand.pot = made->get<HurlPot>();
    potList.push_back(made);
    const Ref<SceneObject> puff =
        spawn(isMagic ? poofPrefabGreen : poofPrefab, place->position() + axis::up);
    if (puff) puff->setParent(made.get());
}

void GrandmaBoss::Anim_SpawnPotInHand() {
    if (state == AIState::Dead) return;
    potList.clear();
    spawnPot(right, potHand, lastThrown);
    lastThrown = !lastThrown;
    right.isSpell = false;
    sound("GrandmaBoss_PotAppear");
}

void GrandmaBoss::Anim_PotAppearDouble() {
    struct Pair {
        bool rightIsMagic, leftIsMagic, rightIsSpell, leftIsSpell;
    };
    constexpr Pair mixed{false, true, true, false}, toBurst{false, false, false, false},
        magic{true, true, true, true};
    if (state == AIState::Dead) return;
    potList.clear();
    const Pair& pair = doubleCounter == 1 ? toBurst : doubleCounter == 2 ? magic : mixed;
    spawnPot(right, potHand, pair.rightIsMagic);
    spawnPot(left, potHandLeft, pair.leftIsMagic);
    right.isSpell = pair.rightIsSpell;
    left.isSpell = pair.leftIsSpell;
    ++doubleCounter;
    sound("GrandmaBoss_PotAppear");
}

void GrandmaBoss::onLateFrame() {
    holdPot(right, potHand);
    holdPot(left, potHandLeft);
}

void GrandmaBoss::holdPot(const Hand& hand, const Ref<SceneObject>& place) {
    if (hand.pot && place) hand.pot->object().setPose(place->position(), place->rotation());
}

void GrandmaBoss::Anim_ThrowPot() {
    throwPot(right);
    countThrow();
}

void GrandmaBoss::Anim_DoubleThrow(int isLeft) {
    throwPot(isLeft ? left : right);
    if (isLeft) countThrow();
}

void GrandmaBoss::throwPot(Hand& hand) {
    constexpr float scatter = 5;
    stiffenSkirt(true);
    const Ref<HurlPot> pot = std::exchange(hand.pot, nullptr);
    if (!pot) return;
    Vec3 target = roomCentre ? roomCentre->position() : spawnPoint;
    if (!hand.isSpell && PlayerGlobal::instance)
        target = playerPosition();
    else
        target += Vec3(chance().range(-scatter, scatter), 0, chance().range(-scatter, scatter));
    GameRoom* room = GameRoom::currentRoom.get();
    pot->object().setParent(room ? &room->object() : nullptr);
    pot->ThrowAt(target);
}

void GrandmaBoss::countThrow() {
    constexpr int throwsUntilDash = 4;
    if (++throwCounter > 1) setBool("double", true);
    SetState(throwCounter < throwsUntilDash ? AIState::PrepTeleport : AIState::PrepDash);
}

// --- The volley of ghosts

void GrandmaBoss::volley(float time) {
    constexpr int shots = 3;
    constexpr float looking = 2;
    lookIkWeight = blend(lookIkWeight, targetLookIkWeight, looking * time);
    if (PlayerGlobal::instance) ikControl->LookAt(playerPosition(), lookIkWeight);
    if (!tripleShot) return;
    if (!faceFullyOut && shotCount < shots) {
        shotTimer += time;
        if (shotTimer >= timeBetweenShots) shootFromVolley();
    }
    if (shotCount < shots || timer > 0) return;
    tripleShot = false;
    SetState(ThrowPots);
}

void GrandmaBoss::shootFromVolley() {
    constexpr int last = 3;
    constexpr float rest = 0.5f, power = 3;
    if (++shotCount == last) timer = rest;
    shotTimer -= timeBetweenShots;
    const Vec3 mouth = potExternalBone->position() + axis::up;
    const Ref<SceneObject> shot =
        spawn(bulletPrefab, mouth, noTurn, GameRoom::GetCurrentContents());
    if (auto* ghost = shot ? shot->get<ChaserBullet>() : nullptr) {
        ghost->ShootUp(object().position(), power);
        ghost->SetTargetPos(nextDropPoint(), float(shotCount));
    } else if (auto* pot = shot ? shot->get<HurlPot>() : nullptr) {
        pot->ThrowAt(nextDropPoint());
    }
    ScreenShake::Recoil(axis::up, 5, 12);
    sound("PotMimicFire");
}

Vec3 GrandmaBoss::nextDropPoint() {
    const Vec3 centre = roomCentre ? roomCentre->position() : spawnPoint;
    if (dropPoints.empty()) return centre;
    dropIndex = (dropIndex + 1) % dropPoints.size();
    return centre + dropPoints[dropIndex];
}

// --- The dash

void GrandmaBoss::Anim_DashPrepped() { SetState(AIState::Dash); }

void GrandmaBoss::enterDash() {
    dashAnimPlaying = true;
    dashTween = 0;
    dashStart = object().position();
    dashPoint = randomRingPoint();
    setBool("endanim", false);
}

void GrandmaBoss::moveDash(float time) {
    constexpr float dashTime = 1.5f, half = 0.5f;
    dashVector = dashPoint - dashStart;
    turnToward(dashStart, 1, time);
    if (dashTween >= 1) return;
    dashTween += time / dashTime;
    if (dashTween >= half && std::exchange(dashAnimPlaying, false)) trigger("endanim");
    const Vec3 place = dashStart + dashVector * dashCurve(dashTween);
    body->moveTo(place);
}

/// Shards and the player make way.
void GrandmaBoss::shove() {
    constexpr float strongest = 15, growth = 7.5f;
    if (dashPushPower < strongest) dashPushPower += growth * Clock::stepTime;
    GrandmaPot::Push(object().position(), unit(dashVector), dashPushPower);
}

/// Pairs of shots that open like a fan, from behind her to before her.
void GrandmaBoss::shootSpiral() {
    constexpr float halfTurn = 180, quarterTurn = 90, ahead = 4;
    if (spiralCounter >= spiralCurve(dashTween) * halfTurn - spiralShotArc) return;
    spiralCounter += spiralShotArc;
    for (const float side : {1.0f, -1.0f}) {
        const float yaw = spiralStartAngle + quarterTurn + side * spiralCounter;
        const Vec3 way = turnAbout(axis::up, yaw) * axis::right;
        shootLevel(object().position() + (way + unit(dashVector)) * ahead, way);
    }
}

void GrandmaBoss::shootLevel(Vec3 from, Vec3 way) {
    from.y = (roomCentre ? roomCentre->position() : spawnPoint).y + shotHeight;
    if (auto* bullet = spawnPart<Bullet>(mageBulletPrefab, from)) bullet->Shoot(way, 1);
}

void GrandmaBoss::Anim_FinishedDash() {
    stiffenSkirt(false);
    SetState(GoToCentre);
}

// --- She becomes a pot

void GrandmaBoss::Anim_TransformIntoPot() {
    poof(centreBone);
    object().setOn(false);
}

void GrandmaBoss::Anim_LandIntoPot() {
    constexpr int shots = 8;
    constexpr float aroundIt = 3, fullTurn = 360;
    for (int i = 0; i < shots && currentPhase == 2; ++i) {
        const Vec3 way = turnAbout(axis::up, angle + fullTurn * float(i) / shots) * axis::right;
        shootLevel(potBone->position() + way * aroundIt, way);
    }
    Anim_HitShake(1);
    rumble(0.8f, 0.2f);
}

void GrandmaBoss::Anim_HitShake(float strength) {
    constexpr float power = 12;
    ScreenShake::ShakeXY(power / 2, power * strength, int(power * strength), 0);
}

void GrandmaBoss::Anim_FinishedPotTransform() {
    object().setPosition(potExternalBone->position() + potBoneoffset);
    SetState(ChaseAsPot);
}

void GrandmaBoss::chase() {
    constexpr float turning = 2;
    if (hopAir || !PlayerGlobal::instance) return;
    turnToward(playerPosition(), turning, Clock::stepTime);
    if (!std::exchange(chasing, true)) setBool("hop", true);
}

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

void GrandmaBoss::Anim_Pot_FullTransform() {
    setBool("pot", false);
    poof(potExternalBone);
    Anim_Visible(0);
    Anim_Teleport();
}

// --- The cannon

void GrandmaBoss::fillPool() {
    if (!mageBulletPrefab) return;
    const Vec3 muzzle = potExternalBone->position() + potExternalBone->up() * muzzleLength;
    for (int i = 0; i < maxBullets; ++i) {
        const Ref<SceneObject> made = spawn(mageBulletPrefab, muzzle);
        auto* shot = made->get<GrandmaBullet>();
        if (!shot) return made->destroy();
        shot->pooled = true;
        shot->PreSpawn();
        shot->externalParticles = bulletParticles;
        made->setOn(false);
        bulletList.push_back(shot);
    }
}

void GrandmaBoss::Anim_CannonMode() {
    constexpr float shootingTime = 8;
    cannonTween = bAngleAcc = 0;
    cannonMode = true;
    timer = shootingTime;
}

void GrandmaBoss::turnCannon(float time) {
    constexpr float shootingTime = 8, turns = 3 * 360;
    cannonTween += time / shootingTime;
    bulletAngle = spinCurve(cannonTween) * turns;
    if (bulletAngle - bAngleAcc > angleBetweenBullets) {
        bAngleAcc += angleBetweenBullets;
        shootCannon();
    }
    showYaw(angle + bulletAngle);
}

/// A shot that still flies isn't fired again.
void GrandmaBoss::shootCannon() {
    constexpr float kick = 0.25f;
    if (!std::exchange(didPlayShoot, true)) sound("GrandmaBoss_PotFire");
    if (bulletList.empty()) return;
    const Ref<GrandmaBullet>& shot = bulletList[bulletIndex];
    if (shot && !shot->object().isOn()) {
        const Vec3 up = potExternalBone->up();
        shot->object().setOn(true);
        shot->object().setPosition(potExternalBone->position() + up * muzzleLength);
        shot->Shoot(flat(up), 1);
    }
    bulletIndex = (bulletIndex + 1) % bulletList.size();
    const Vec3 ahead = object().forward();
    object().setPosition(object().position() + ahead * kick);
    ScreenShake::Recoil(ahead, 3, 2);
}

// --- The pot that is left of her

void GrandmaBoss::Anim_DeadPotDroppedBounce(float strength) {
    ScreenShake::ShakeXY(4 * strength, 16 * strength, 16, 0);
    if (!std::exchange(playedDeathDropSound, true)) sound("GrandmaBoss_Death_PotHitFloor");
    rumble(0.6f * strength, 0.1f);
}
