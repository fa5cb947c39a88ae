/*
 * Handles a snowball from the hand to its impact. Shoot() makes the held ball physical before the
 * base launches it; on impact the object is removed, and snow and a mark are left in the room's
 * contents.
 */
#include "game/enemies/accessories/snowball.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"

COMPONENT(Snowball, Bullet)

void Snowball::onStart() {
    Bullet::onStart();
    need(*this, body);
}

void Snowball::Shoot(Vec3 dir, float power) {
    logInfo("Shoot snowball: ", dir);
    // Fetched here too, so that it is there even if the throw comes before onStart().
    body = object().get<Body>();
    body->isKinematic = false;
    if (auto* sphere = object().get<SphereCollider>()) sphere->setEnabled(true);
    Bullet::Shoot(dir, power);
    logInfo("Snowball flies: ", GetVelocity());
}

void Snowball::destroySelf(const Collision& collision) {
    Bullet::destroySelf(collision);
    object().destroy();
}

void Snowball::createSpark(Vec3 pos, Vec3 n, bool scorch) {
    constexpr float scatter = 0.1f, smallest = 0.8f, largest = 1.4f;
    SoundEngine::Event("YetiSnowImpact", &object());
    // Without an impact prefab there is no mark either, only the sound.
    if (!impactPrefab) return;
    SceneObject* contents = GameRoom::GetCurrentContents();
    spawn(impactPrefab, pos, fromEuler({-90, 0, 0}), contents);
    if (!scorch || !bulletHolePrefab) return;
    const auto some = [] { return chance().range(-scatter, scatter); };
    // Shifted by up to 0.1 on each axis and turned into the surface.
    const auto mark =
        spawn(bulletHolePrefab, pos + Vec3(some(), some(), some()), lookAlong(-n), contents);
    mark->setLocalScale(Vec3(chance().range(smallest, largest)));
}
