/*
 * Changes how an arrow flies or what its impact does. Three variants override parts of
 * ArrowBullet's shot, step or impact: one keeps its launch velocity to fly on through targets, one
 * brakes as it goes, and one reports its impact to the power that shot it. The last is a component
 * of its own that corrects its object's scale every frame.
 */
#include "game/weapons/powers/arrow_variants.h"

#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/scripts/switching.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/powers/bow_variants.h"

COMPONENT(PiercingArrow, ArrowBullet)
COMPONENT(ShotgunArrow, ArrowBullet)
COMPONENT(LinkedArrow, ArrowBullet)
COMPONENT(PermanentArrow, Component, FIELDS(baseScale))

// --- PiercingArrow

void PiercingArrow::Shoot(Vec3 dir, float power) {
    ArrowBullet::Shoot(dir, power);
    // Kept for pushOn(): by the time destroySelf() runs, the collision may already have changed
    // the body's own velocity.
    velocity = GetVelocity();
}

void PiercingArrow::destroySelf(const Collision& collision) {  // instead of ArrowBullet's
    const ContactPoint& contact = collision.contacts.front();
    deathContactPoint = contact.point;
    if (Damageable* target = Damageable::of(&collision.other)) {
        if (!target->IsInvul() || ignoreInvul) {
            target->ReceiveDamage({.damage = damage,
                                   .poise = poiseDamage,
                                   .from = contact.point - shootVector,
                                   .at = contact.point});
            createSpark(contact.point, -shootVector, false);
            soundHit("Enemy", "ArrowHit");
            pushOn();
        }
        pushOn();
    } else {
        createSpark(contact.point - shootVector * 0.1f, contact.normal, true);
        ScreenShake::ShakeXY(6, 6, 8, 0);
        soundHit("Wall", "ArrowHit");
        endAtWall();
    }
    if (pulse) pulse->object().setOn(false);
}

void PiercingArrow::endAtWall() { object().destroy(); }

void PiercingArrow::pushOn() {
    object().setPosition(object().position() + unit(velocity));
    if (body) body->setVelocity(velocity);
}

// --- ShotgunArrow

void ShotgunArrow::Shoot(Vec3 dir, float power) {
    // One draw sets both lifetime and power, so a weaker arrow is also gone sooner. A power of 1
    // gives 0.7 to 1 for both.
    const float range = chance().range(0.7f, 1.0f) * power;
    if (deleter) deleter->timer = range;
    ArrowBullet::Shoot(dir, range);
}

void ShotgunArrow::onStep() {
    constexpr float kept = 0.98f;  // of its speed, a step
    ArrowBullet::onStep();
    // This compounds: by itself it leaves about 36% of the speed after 50 steps.
    if (body) body->setVelocity(body->velocity() * kept);
}

// --- LinkedArrow

void LinkedArrow::SetMaster(ArrowLinkedShot* m) { master = m; }

void LinkedArrow::destroySelf(const Collision& collision) {
    ArrowBullet::destroySelf(collision);
    if (master) master->Impact();
}

// --- PermanentArrow

void PermanentArrow::onFrame() {
    // At local scale 1, worldScale() is what the parents contribute. Under a parent scaled to 2,
    // the next line sets 0.5 / 2 = 0.25, which shows as 0.5 again.
    object().setLocalScale(Vec3(1));
    object().setLocalScale(baseScale / object().worldScale());
}
