/*
 * Adds a swelling mesh, an explosion and a fading trail to the flight of HurlPot. With no
 * deleteTimer, landing destroys the object; otherwise it stays with its mesh hidden, and onFrame
 * only counts down until it is destroyed.
 */
#include "game/world/objects/pots/hurl_spore.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/core/scripts/switching.h"
#include "game/rooms/game_room.h"

COMPONENT(HurlSpore, HurlPot, FIELDS(explosionPrefab, maxScale, deleteTimer))

void HurlSpore::onStart() {
    HurlPot::onStart();
    need(*this, mesh);
    pSys = object().getInChildren<ParticleSystem>();
    mesh->object().setLocalScale(scale);
}

void HurlSpore::onFrame() {
    constexpr float swelling = 4;  // share a second
    if (landed && deleteTimer > 0) return updateDeletion();
    HurlPot::onFrame();
    mesh->object().setLocalScale(scale);
    // Closes a share of the gap that is left, so it swells fast and then slower: towards 2 in
    // frames of 0.1 s, it goes 0, 0.8, 1.28.
    scale = blend(scale, Vec3(maxScale), swelling * Clock::frameTime());
}

void HurlSpore::land() {
    // Drop() can call this again while it lingers; the explosion must come only once.
    if (std::exchange(landed, true)) return;
    if (deleteTimer <= 0)
        HurlPot::land();
    else
        mesh->setEnabled(false);
    spawn(explosionPrefab, object().position());
    handleParticlesOnLanding();
}

/// Its trail fades by itself.
void HurlSpore::handleParticlesOnLanding() {
    constexpr float untilGone = 2;
    if (!pSys) return;
    // Out of the spore's hierarchy, so that the trail can outlast it.
    pSys->object().setParent(GameRoom::GetCurrentContents());
    pSys->stop();
    if (auto* deletion = pSys->object().get<TimedDelete>()) {
        deletion->timer = untilGone;
        deletion->setEnabled(true);
    }
}

void HurlSpore::updateDeletion() {
    deleteTimer -= Clock::frameTime();
    if (deleteTimer <= 0) object().destroy();
}
