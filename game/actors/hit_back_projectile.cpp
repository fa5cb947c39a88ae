/*
 * Lets a blow send a bullet off along the steered way, bent towards an enemy near it, and steers
 * the homing kind after its target in each step. A successful blow removes the component, which
 * ends the homing as well.
 */
#include "game/actors/hit_back_projectile.h"

#include "game/actors/bullet.h"
#include "game/actors/game_tools.h"
#include "game/actors/steering.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/rumble_shake.h"

COMPONENT(HitBackProjectile, Damageable, FIELDS(bullet, speedMultiplier, hitSound))
COMPONENT(HitBackProjectileHoming, HitBackProjectile, FIELDS(damageTarget))

void HitBackProjectile::onStart() {
    Damageable::onStart();
    if (!bullet) bullet = object().get<Bullet>();
}

void HitBackProjectile::onStep() {  // instead of Damageable's: a shot can't be poisoned
    countDown(invulTime, Clock::stepTime);
}

bool HitBackProjectile::ReceiveDamage(const Hit& hit) {
    constexpr float pause = 0.3f, homingAngle = 15, homingDistance = 30;
    if (!bullet || invulTime > 0) return false;
    invulTime = invulTimer = pause;
    const Vec3 way =
        GameTools::GetHomingVector(bullet.get(), unit(steeredWay()), LayerMask::of({"Enemy"}),
                                   homingAngle, homingDistance, bullet->damageType, 0, nullptr);
    bullet->ChangeDirection(way, speedMultiplier);
    // What the bullet did before no longer matters: a blow of 1.5 makes it 3.
    bullet->damage = 2 * hit.damage;
    object().setLayer("PlayerBullets");
    SoundEngine::Event(hitSound, &object());
    // For a bullet on another object, such as the parent. It takes this place before the local
    // offset is cleared; the other way round the place would be lost.
    if (&bullet->object() != &object()) {
        bullet->object().setPosition(object().position());
        object().setLocalPosition(Vec3(0));
    }
    rumble(0.2f, 0.1f);
    destroy();
    return true;
}

void HitBackProjectileHoming::onStep() {
    HitBackProjectile::onStep();
    if (bullet && damageTarget)
        bullet->ChangeDirection(damageTarget->object().position() - object().position(), 1);
}
