/*
 * Carries a fireball through flight, circling and going out. Until it lands HurlSpore moves it;
 * land() then notes whom it circles, onStep() works out its place in orbitPos, and onFrame() lets
 * it glide there. It burns the player through its triggers, and once its master is dead it shrinks
 * away and destroys itself.
 */
#include "game/bosses/silent_servant/silent_fireball.h"

#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/bosses/silent_servant/ai_silent_servant.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/screen_shake.h"
#include "game/weapons/enchants/enchant_controller.h"

COMPONENT(SilentFireball, HurlSpore,
          FIELDS(fireballImpactPrefab, orbitRadius, sineAmplitude, sineSpeed))

void SilentFireball::onStart() {
    HurlSpore::onStart();
    need(*this, mesh);
}

void SilentFireball::onFrame() {
    constexpr float ease = 4;  // share a second
    if (!didLand)
        HurlSpore::onFrame();
    else
        object().setPosition(
            blend(object().position(), orbitPos, ease * Clock::frameTime() * lockInTween));
    object().setRotation(noTurn);
}

/// Instead of the spore's landing: it stays.
void SilentFireball::land() {
    didLand = true;
    inAir = false;
    // Without anyone to circle it becomes its own centre, so that the lines below have one to
    // read.
    if (!orbit) orbit = &object();
    normal = unit(flat(object().position() - orbit->position()));
    orbitPos = object().position();
    ScreenShake::ShakeXY(4, 12, 6, 0);
    master = orbit->get<Damageable>();
    particles = object().getInChildren<ParticleSystem>();
    theLight = object().getInChildren<Light>();
    spawn(fireballImpactPrefab, object().position(), fromEuler({-90, 0, 0}));
    SoundEngine::Event("ServantFireSpecialLand", &object());
}

void SilentFireball::onStep() {
    if (!didLand || !orbit) return;
    circle();
    if (master && !master->IsAlive()) goOut();
}

void SilentFireball::circle() {
    constexpr float step = Clock::stepTime;
    const Vec3 slot = turnAbout(axis::up, orbitAngle) * axis::right;
    // The servant hands out new angles whenever a ball joins; easing towards the slot lets the
    // others drift there instead of jumping.
    normal = unit(blend(normal, slot, step));
    lockInTween = std::min(lockInTween + step, 1.0f);
    sineValue += step * sineSpeed;
    // With radius 4 and amplitude 2 it swings between 2 and 6 from the centre.
    const float distance = orbitRadius + std::sin(sineValue) * sineAmplitude;
    // The servant's angle is shared, so all his balls turn together and keep their spacing.
    const float turn = masterServant ? masterServant->fireballAngle : 0;
    orbitPos = orbit->position() + turnAbout(axis::up, turn) * normal * distance;
}

void SilentFireball::goOut() {
    constexpr float shrinking = 2, dimming = 0.9f;  // a second, a step
    if (particles) particles->stop();
    if (theLight) {
        theLight->range *= dimming;
        theLight->intensity *= dimming;
    }
    // Runs once a step after the master's death: a mesh of scale 1 is gone in half a second.
    const float size = mesh->object().localScale().x - shrinking * Clock::stepTime;
    mesh->object().setLocalScale(Vec3(std::max(size, 0.0f)));
    if (size > 0) return;
    SoundEngine::Event("ServantFireSpecialEnd", &object());
    object().destroy();
}

void SilentFireball::burn(const Collider& other) const {
    // Called on entering and again while he stays inside. A ball whose centre has no Damageable
    // burns as well.
    if (other.object().tag != "Player" || (master && !master->IsAlive())) return;
    if (EnchantController::IsFireproof()) return;
    const Vec3 here = object().position();
    if (Damageable* player = Damageable::of(&other))
        player->ReceiveDamage({.poise = 0, .from = here});
}
