/*
 * Runs the doors that the lord calls, and his thrown key. A door grows, lets out its arm, shot or
 * beam, and shrinks until it destroys itself; scaleTween tells how far it is open. The looks, the
 * arm and the closing go by frames, while following the player and shooting go by physics steps.
 * The key flies out until its time is up or a wall stops it, then steers back to its thrower on
 * each step.
 */
#include "game/bosses/lord_of_doors/lord_attack_door.h"

#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/bumper.h"
#include "game/actors/hitters/weapon_hitboxes.h"
#include "game/actors/player_global.h"
#include "game/bosses/lord_of_doors/laser_generic.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(LordAttackDoor, Component,
          FIELDS(xScale, yScale, timeToAppear, arm, armAppearTime, bulletPrefab, shootDelay,
                 playerTrackTime, rotSpeed, playerPosTrackTime, closeTimer))
COMPONENT(ThrownWeaponBullet, Bullet, FIELDS(spinSpeed, timeOut))

void LordAttackDoor::onStart() {
    laserBeam = object().getInChildren<LaserGeneric>();
    hitbox = object().getInChildren<WeaponHitbox>();
    // The offset at the start is what follow() keeps to while the door goes along with him.
    if (PlayerGlobal::instance)
        fromPlayer = object().position() - PlayerGlobal::instance->object().position();
    // No time passes here: it only gives the door the size at the start of its curves, before it
    // is seen at full scale.
    grow(0);
    SoundEngine::Event("DoorOpen", &object());
    if (arm) arm->setLocalScale({0, 1, 1});
}

void LordAttackDoor::onFrame() {
    const float time = Clock::frameTime();
    if (closing) return shrink(time);
    // The timer runs from the start, so growing and punching use up part of it.
    closing = countDown(closeTimer, time);
    if (scaleTween < 1)
        grow(time);
    else if (arm)
        punch(time);
}

void LordAttackDoor::grow(float time) {
    // timeToAppear is a divisor here and in shrink(), so it must be above 0.
    scaleTween = std::min(scaleTween + time / timeToAppear, 1.0f);
    object().setLocalScale({1, yScale(scaleTween), xScale(scaleTween)});
}

void LordAttackDoor::punch(float time) {
    // It starts at -3, so the fist waits three times armAppearTime after the door is open: at 0.2
    // s that is 0.6 s, then 0.2 s more to come out.
    armTween = std::min(armTween + time / armAppearTime, 1.0f);
    if (armTween <= 0) return;
    arm->setLocalScale({armTween, 1, 1});
    // Letting go of the hitbox after the first hit keeps one punch from hitting twice.
    if (hitbox && hitbox->CheckHitPlayer() > 0) hitbox = nullptr;
}

void LordAttackDoor::shrink(float time) {
    // Shrinking starts from the size it has reached, so a door shut halfway through its growth is
    // gone in half the time. It is even here, without the curves.
    scaleTween -= time / timeToAppear;
    if (scaleTween <= 0) return object().destroy();
    object().setLocalScale({1, scaleTween, scaleTween});
}

void LordAttackDoor::Shut() {
    closing = true;
    if (laserBeam) laserBeam->StopLaser();
}

void LordAttackDoor::onStep() {
    follow();
    // The delay starts once the door is fully open, and closing lowers scaleTween below 1, which
    // bars a shot from a shrinking door.
    if (scaleTween >= 1 && countDown(shootDelay, Clock::stepTime)) shoot();
}

void LordAttackDoor::follow() {
    constexpr float sliding = 10, quarter = 90;  // its x axis points away from him
    const float time = Clock::stepTime;
    if (!PlayerGlobal::instance) return;
    const Vec3 player = PlayerGlobal::instance->object().position();
    if (playerTrackTime > 0) {
        countDown(playerTrackTime, time);
        const float goal = heading(player - object().position()) + quarter;
        // The time left is part of the factor, so the turn eases off instead of stopping short:
        // with a speed of 5 and steps of 0.02 s, it covers a tenth of the angle at 1 s left and a
        // fiftieth at 0.2 s.
        object().setRotation(turnAbout(axis::up, blendAngle(object().eulerAngles().y, goal,
                                                            time * rotSpeed * playerTrackTime)));
    }
    // Once the arm comes out the door stands still, so the player can step out of the way of the
    // fist.
    if (playerPosTrackTime > 0 && armTween <= 0) {
        countDown(playerPosTrackTime, time);
        object().setPosition(blend(object().position(), player + fromPlayer, time * sliding));
    }
}

void LordAttackDoor::shoot() {
    constexpr float before = 2, below = 2;
    const Vec3 front = -object().right();
    // A bullet takes precedence: a door with both fires no beam.
    if (!bulletPrefab) {
        if (!laserBeam) return;
        SoundEngine::Event("FortressLaserBurst", &object());
        return laserBeam->StartLaser();
    }
    SoundEngine::Event("MageAttack", &object());
    const Ref<Bullet> shot =
        spawn(bulletPrefab, object().position() + front * before - axis::up * below);
    if (shot) shot->Shoot(front, 1);
}

// --- ThrownWeaponBullet

void ThrownWeaponBullet::onStart() {
    Bullet::onStart();
    need(*this, theMesh);
}

void ThrownWeaponBullet::onFrame() {
    constexpr float wholeTurn = 360;
    if (!alive) return;
    // The angle is kept within one turn, so it doesn't lose precision. At 5 turns a second, a
    // frame of 0.02 s adds 36 degrees.
    angle = repeat(angle + spinSpeed * wholeTurn * Clock::frameTime(), wholeTurn);
    theMesh->object().setLocalRotation(turnAbout(axis::right, 90) * turnAbout(axis::up, angle));
}

void ThrownWeaponBullet::onStep() {  // instead of Bullet's: it keeps no height
    if (!alive) return;
    if (timeOut > 0)
        countDown(timeOut, Clock::stepTime);
    else
        comeBack();
    // Set anew on each step, because comeBack() may have changed the direction.
    setFlight(shootVector * speed);
}

void ThrownWeaponBullet::comeBack() {
    constexpr float caught = 2;
    // Without a thrower it flies on the way it was going.
    if (!thrower) return;
    // Heights are left out, so it comes back level and counts as caught even when he stands higher
    // or lower.
    const Vec3 way = flat(thrower->position() - object().position());
    shootVector = unit(way);
    if (length(way) < caught) object().destroy();
}

void ThrownWeaponBullet::onCollisionEnter(const Collision& collision) {
    onCollisionStay(collision);  // instead of Bullet's, too
}

void ThrownWeaponBullet::onCollisionStay(const Collision& collision) {
    // instead of Bullet's: it flies through his own people
    static const LayerMask enemies = LayerMask::of({"Enemy"});
    if (!alive) return;
    // Bumpers come first, whatever their layer; then his own people are passed through without a
    // hit.
    if (Bumper* bumper = collision.object().get<Bumper>())
        bumper->GetHit(*this, collision);
    else if (!enemies.has(collision.object().layer()))
        destroySelf(collision);
}

/// It isn't spent: it flies on through people, and walls send it back.
void ThrownWeaponBullet::destroySelf(const Collision& collision) {
    const SceneObject& struck = collision.object();
    logInfo("Col: ", struck.name, " tag ", struck.tag);
    Damageable* target = Damageable::of(&collision.other);
    if (!target || target->IsInvul()) {
        ScreenShake::ShakeXY(6, 6, 8, 0);
    } else {
        const Vec3 contact = collision.contacts.front().point;
        // The source is put one flight vector behind the contact, so the blow points the way the
        // key flies and not away from the lord.
        target->ReceiveDamage(
            {.damage = damage, .poise = poiseDamage, .from = contact - shootVector, .at = contact});
    }
    // Anyone who can be hurt is flown through, even while invulnerable; anything else uses up the
    // time, so that the next step turns it back.
    target ? flyOn() : void(timeOut = 0);
}
