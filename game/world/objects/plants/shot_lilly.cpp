/*
 * Turns a blow into a shot and then regrows. ReceiveDamage sets healthTimer to 0 and switches the
 * sphere off; onFrame brings the timer back up to 1, scales the mesh along the way and switches
 * the sphere on again. The blow's type picks the shot: an arrow's keeps the way of the blow,
 * others are aimed through findTarget, and an explosion also makes it an enemy's shot.
 */
#include "game/world/objects/plants/shot_lilly.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_renderer.h"
#include "game/actors/bullet.h"
#include "game/actors/player_global.h"
#include "game/actors/steering.h"
#include "game/core/globals.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(ShotLilly, Damageable, FIELDS(projectileTemplate, rechargeTime, scaleCurve, healthTimer))

void ShotLilly::onStart() {
    Damageable::onStart();
    collisionMesh = object().get<SphereCollider>();
    lillyMesh = object().getInChildren<MeshRenderer>();
}

bool ShotLilly::ReceiveDamage(const Hit& blow) {
    constexpr float ripe = 0.9f;
    logInfo("Lilly hit: ", enumName(blow.type));
    // An unripe lily still reports the blow as received, but neither shoots nor starts over.
    if (healthTimer < ripe) return true;
    if (collisionMesh) collisionMesh->setEnabled(false);
    shoot(blow.at - blow.from, blow.type != DamageType::Arrow, blow.type == DamageType::Explosion);
    healthTimer = 0;
    return true;
}

void ShotLilly::shoot(Vec3 way, bool isAimed, bool isEnemyShot) const {
    constexpr float enemyPower = 0.4f;
    way = unit(way);
    if (isAimed && PlayerGlobal::instance) way = findTarget(unit(steeredWay()));
    const Ref<SceneObject> shot = spawn(projectileTemplate, object().position() + way);
    if (Bullet* bullet = shot ? shot->get<Bullet>() : nullptr) {
        if (isEnemyShot) shot->setLayer("EnemyBullets");
        bullet->Shoot(way, isEnemyShot ? enemyPower : 1);
    }
    ScreenShake::ShakeXY(4, 4, 8, 0);
}

/// The way to the first enemy beside this one, else this one.
Vec3 ShotLilly::findTarget(Vec3 way) const {
    constexpr float widest = 15, farthest = 50;
    constexpr int rays = 8;  // to each side
    if (!Globals::instance) return way;
    const Vec3 here = object().position();
    // The rays fan out in steps of 15 / 8 = 1.875 degrees, to both sides in turn, so the living
    // target nearest to the aim wins. No ray goes straight ahead.
    for (int i = 1; i <= rays; ++i)
        for (const float side : {-1.0f, 1.0f}) {
            const Quat turn = turnAbout(axis::up, side * widest * float(i) / rays);
            const auto hit =
                physics::ray(here, turn * way, farthest, Globals::instance->enemyLayers);
            const Damageable* target = hit ? Damageable::of(hit->collider.get()) : nullptr;
            if (!target || target == this || !target->IsAlive()) continue;
            logInfo("FOUND HOMING TARGET: ", target->object().name);
            return unit(flat(target->object().position() - here));
        }
    return way;
}

void ShotLilly::onFrame() {
    if (healthTimer >= 1) return;
    healthTimer += Clock::frameTime() / rechargeTime;
    // The last frame may take the timer past 1, and the curve is read no further than that.
    if (lillyMesh) lillyMesh->object().setLocalScale(Vec3(scaleCurve(std::min(healthTimer, 1.0f))));
    if (healthTimer >= 1 && collisionMesh) collisionMesh->setEnabled(true);
}
