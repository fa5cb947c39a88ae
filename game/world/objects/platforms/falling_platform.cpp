/*
 * Leads a platform through resting, delayed, shaking, falling and forming. go sets a phase and its
 * time; onStep counts that down, acts out the phase and at its end calls finishPhase, which picks
 * the next. A landing by the player or a call to startCollapse sets it off, while reset leads back
 * to resting from wherever it is. The shaking moves only the object of the mesh, the fall the
 * platform itself.
 */
#include "game/world/objects/platforms/falling_platform.h"

#include "engine/physics/collision.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/sound_engine.h"
#include "game/effects/temporary_particles.h"
#include "game/input_camera/rumble_shake.h"
#include "game/weapons/enchants/enchant_controller.h"

COMPONENT(FallingPlatform, Component,
          FIELDS(shakeDelay, shakeTime, shakePower, respawnTime, fall)
              CALLS(ForceReset, startCollapse))

namespace {
constexpr float formingTime = 0.5f;
}

void FallingPlatform::onStart() { need(*this, dust, mesh); }

void FallingPlatform::onCollisionEnter(const Collision& collision) {
    const bool isHeld = EnchantController::instance && EnchantController::instance->Lightfoot();
    // Landings count only at rest; in a later phase they would start the sequence over.
    if (!isInPlace() || cannotFallCooldown > 0 || isHeld) return;
    logInfo("COLLISION: ", collision.object().name);
    if (collision.object().tag != "Player") return;
    SoundEngine::Event("FallingPlatformStart", &object());
    if (shakeDelay > 0)
        go(Phase::delayed, shakeDelay);
    else
        startCollapse();
}

void FallingPlatform::startCollapse() {
    constexpr float dustAfter = 0.8f;
    // Called during the shaking, it goes on and starts shakeTime afresh.
    if (phase == Phase::falling || phase == Phase::forming) return;
    go(Phase::shaking, shakeTime);
    dust->Emit(shakeTime + dustAfter);
}

// --- One phase after the other

void FallingPlatform::go(Phase next, float seconds) {
    phase = next;
    timer = seconds;
}

void FallingPlatform::onStep() {
    countDown(cannotFallCooldown, Clock::stepTime);
    if (isInPlace()) return;
    timer -= Clock::stepTime;
    if (timer <= 0) return finishPhase();
    if (phase == Phase::shaking) shake();
    if (phase == Phase::falling) fall.step(object());
    // With 0.25 of the 0.5 seconds left this shows 0.5, and it ends near 0, which is solid.
    if (phase == Phase::forming) showDissolve(timer / formingTime);
}

void FallingPlatform::finishPhase() {
    switch (phase) {
        case Phase::delayed: return startCollapse();
        case Phase::shaking:
            // The last shake left the mesh off centre.
            mesh->object().setLocalPosition(Vec3(0));
            fall.begin(object());
            SoundEngine::Event("FallingPlatformFall", &object());
            return go(Phase::falling, respawnTime);
        case Phase::falling:
            // While the return is refused, no new time is set, so the next step ends up here again
            // and the platform falls on.
            if (!fall.canReturn(object())) return fall.step(object());
            // Not in a step in which it has fallen, too: its whole way up would count as a blow then,
            // which throws whoever stands at its edge across the level.
            fall.undo(object());
            mesh->properties.set("_DissolveTexOffset", Vec2(chance().value(), chance().value()));
            showDissolve(1);
            return go(Phase::forming, formingTime);
        default: return reset();
    }
}

void FallingPlatform::shake() {
    constexpr float rumble = 0.1f, rumbleTime = 0.1f, rumbleRange = 10;
    const auto offset = [this] { return chance().range(-shakePower, shakePower); };
    // The offset counts from the centre, not from the last one, so the mesh can't drift away.
    mesh->object().setLocalPosition({offset(), offset(), offset()});
    rumbleFrom(object().position(), rumble, rumbleTime, rumbleRange);
}

void FallingPlatform::showDissolve(float share) { mesh->properties.set("_DissolveAmount", share); }

// --- Back at once

void FallingPlatform::reset() {
    // In the forming phase the fall has been undone already, and before the falling phase there is
    // none to undo.
    if (phase == Phase::falling) fall.undo(object());
    dust->Stop();
    mesh->object().setLocalPosition(Vec3(0));
    showDissolve(0);
    go(Phase::resting, 0);
}

void FallingPlatform::ForceReset() {
    constexpr float cooldown = 0.5f;
    cannotFallCooldown = cooldown;
    reset();
}

void FallingPlatform::onDisable() {
    // Switched off in the middle of a phase, it is put back at once and leaves no half-finished
    // fall behind.
    if (!isInPlace()) reset();
}
