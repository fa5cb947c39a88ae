/*
 * Raises a slab from below the ground and takes it away on its first hit or when its time is up.
 * Only a hit frees the pieces and plays the sound.
 */
#include "game/bosses/gravedigger/grave_blocker.h"

#include "engine/physics/body.h"
#include "engine/render/mesh_renderer.h"
#include "game/bosses/gravedigger/ai_gravedigger.h"
#include "game/core/sound_engine.h"

COMPONENT(GraveBlocker, Damageable, FIELDS(broken, deathTimer, pos))

void GraveBlocker::SetMaster(AI_Gravedigger* m) { master = m; }

void GraveBlocker::onStart() {
    Damageable::onStart();
    graveMesh = object().getInChildren<MeshRenderer>();
}

void GraveBlocker::onFrame() {
    constexpr float rising = 6, depth = 3, vanishesEarly = 0.7f;
    const float time = Clock::frameTime();
    // A deathTimer of 3 ends the slab after about 2.3 seconds; 0 skips the countdown.
    if (deathTimer > 0 && (deathTimer -= time) <= vanishesEarly) return object().destroy();
    if (spawnTimer >= 1 || !graveMesh) return;
    spawnTimer = blend(spawnTimer, 1, time * rising);
    graveMesh->object().setLocalPosition({pos.x, -depth * (1 - spawnTimer), pos.z});
}

bool GraveBlocker::ReceiveDamage(const Hit& hit) {
    constexpr float speed = 20;
    // A second hit before the doomed slab is gone must not throw the pieces again.
    if (object().isDoomed()) return true;
    Damageable::ReceiveDamage(hit);
    if (broken) {
        // Pieces that hang below the slab would go with it, so they move up to its parent first.
        broken->setParent(object().parent());
        broken->setOn(true);
        if (master) master->AddJunk(broken.get());
        const Vec3 way = unit(object().position() - hit.from) * speed;
        for (Body* piece : broken->getAllInChildren<Body>())
            piece->setVelocity(way * chance().range(0.5f, 1.0f));
    }
    SoundEngine::Event("GravediggerGraveBreak", &object());
    object().destroy();
    return true;
}
