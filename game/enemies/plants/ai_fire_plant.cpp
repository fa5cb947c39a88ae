/*
 * Alternates between aiming and resting. Seeing the player starts the clip, and it turns after him
 * until Anim_Shoot sets endAim; then it keeps its heading until the pause is over and it may
 * attack again.
 */
#include "game/enemies/plants/ai_fire_plant.h"

#include "game/actors/bullet.h"
#include "game/actors/player_global.h"

COMPONENT(AI_FirePlant, RootedPlant,
          FIELDS(shotPrefab, timeBetweenShots) CALLS(GetHit, OnDeath, Anim_Charge, Anim_Shoot))

void AI_FirePlant::onStart() {
    RootedPlant::onStart();
    need(*this, weaponHitbox);
}

void AI_FirePlant::onStep() {
    if (!PlayerGlobal::instance) return;
    if (!IsAlive()) return crumble();
    if (!attacking) {
        const float away = playerDistance();
        if (away < GetVisionDistance() && CanSeePlayer(fov, false)) beginAttack("shoot");
    } else if (!endAim) {
        turnToPlayer();
        // Held at zero while it aims, so that the pause counts from the shot and not from the
        // start of the attack.
        timer = 0;
    } else {
        timer += Clock::stepTime;
        if (timer >= timeBetweenShots) attacking = endAim = false;
    }
}

void AI_FirePlant::Anim_Charge() { sound("FirePlantCharge"); }

void AI_FirePlant::Anim_Shoot() {
    constexpr float below = 0.5f;  // the muzzle, so that it flies at the height of his chest
    endAim = true;
    const Vec3 ahead = object().forward();
    const auto shot = spawn(shotPrefab, weaponHitbox->position() - axis::up * below + ahead);
    sound("FirePlantFire");
    // There may be no shot, or one without a Bullet.
    if (auto* bullet = shot ? shot->get<Bullet>() : nullptr) bullet->Shoot(ahead, 1);
}

void AI_FirePlant::GetHit() { trigger("hit"); }
