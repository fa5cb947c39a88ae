/*
 * Sets off a blast that hurts what is in reach, shakes the screen, rumbles and ends by itself.
 * ForceExplode does the damage and starts the timers; onFrame then runs the light, the second
 * shake and the end. With postProcess set, the room stays dark until the flash is over, and
 * darkRoom keeps which one has to be lit again. The glowing kind runs a timer of its own over the
 * particles it collected at the start.
 */
#include "game/actors/hitters/explosion.h"

#include "engine/core/living.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "game/actors/game_tools.h"
#include "game/actors/strike.h"
#include "game/core/sound_engine.h"
#include "game/input_camera/camera/post_process_cam.h"
#include "game/input_camera/rumble_shake.h"
#include "game/input_camera/screen_shake.h"
#include "game/rooms/game_room.h"

COMPONENT(Explosion, Component,
          FIELDS(damage, dmgType, damageRadius, layerMask, enemyOnlyDamageRadius, enemyLayerMask,
                 canDamagePlayer, playerBomb, maxTime, curve, screenShake, soundId, pooled,
                 freezeFrames, postProcess, shadowCaster) CALLS(ForceExplode))
COMPONENT(GlowExplosion, Explosion, FIELDS(maxGlowTime, maxGlow))

void Explosion::onStart() {
    if (!pooled) ForceExplode();
}

void Explosion::ForceExplode() {
    constexpr float untilSecondShake = 0.15f, rumbleTime = 0.3f, rumbleRange = 25;
    timer = 0;
    shakeTimer = untilSecondShake;
    lightSource = object().getInChildren<Light>();
    if (lightSource) lightSource->setEnabled(true);
    if (freezeFrames) GameTools::WaitFrames(4);
    if (postProcess) flashPicture();
    if (screenShake > 0) ScreenShake::ShakeXY(screenShake * 30, screenShake * 120, 8, 0, &object());
    hurt(damageRadius, layerMask, false);
    // A second round of hits, for which hurt leaves out those without the mark. It doesn't ask
    // canDamagePlayer, so the mask and the mark alone decide who is hit.
    if (enemyOnlyDamageRadius > 0) {
        logInfo("CHECK EXP");
        hurt(enemyOnlyDamageRadius, enemyLayerMask, true);
    }
    if (!soundId.empty()) SoundEngine::Event(soundId, &object());
    rumbleFrom(object().position(), screenShake, screenShake * rumbleTime, rumbleRange);
}

void Explosion::hurt(float radius, LayerMask mask, bool onlyLarge) {
    constexpr float poiseDamage = 99, force = 2;
    const Vec3 centre = object().position();
    const Ref<Explosion> still = this;  // whoever is hit may end it
    for (const Strike::Target& one : Strike(centre, radius, axis::up, 0, mask)) {
        if (!still) return;
        if (onlyLarge && !one->useLargeExplosionRadius) continue;
        if (!onlyLarge && !canDamagePlayer && one->object().tag == "Player") continue;
        if (onlyLarge) logInfo("HIT EXP: ", one->object().name);
        // Halfway to the struck collider: with the centre at x = 0 and the collider at 4, the hit
        // lands at 2.
        const Vec3 hitPos = (centre + one.hit.collider->object().position()) * 0.5f;
        if (playerBomb) one->SetPlayerBombPrep();
        one->ReceiveDamage({.damage = damage,
                            .poise = poiseDamage,
                            .from = centre,
                            .at = hitPos,
                            .type = dmgType,
                            .force = force});
        // The hit may have ended the target, so it is checked again before the mark is taken back.
        if (playerBomb && one.struck) one->ClearPlayerBombPrep();
    }
}

void Explosion::flashPicture() {
    constexpr float flashTime = 0.2f, scatter = 2, hidden = 0.3f;
    PostProcessCam_Explode::Explode(flashTime);
    if (shadowCaster)
        for (SceneObject& caster : shadowCaster->children()) {
            const auto some = [] { return chance().range(-scatter, scatter); };
            caster.setPosition(caster.position() + Vec3(some(), some(), some()));
            if (chance().chance(hidden)) caster.setOn(false);
        }
    // Remembered, since the current room may be another one by the time the light comes back.
    darkRoom = GameRoom::currentRoom;
    if (darkRoom) darkRoom->LightSwitch(false);
}

void Explosion::endFlash() {
    if (darkRoom) darkRoom->LightSwitch(true);
    // Makes a further call do nothing: onFrame calls this in every frame after the flash,
    // onDisable when the object goes off before that.
    darkRoom = nullptr;
}

void Explosion::onFrame() {
    if (screenShake > 0 && countDown(shakeTimer, Clock::frameTime()))
        ScreenShake::ShakeXY(screenShake * 12, screenShake * 12, 12, 0, &object());
    timer += Clock::frameTime();
    if (timer > maxTime) {
        // Keeps the curve's argument below from passing 1 in the last frame.
        timer = maxTime;
        if (pooled)
            object().setOn(false);
        else
            object().destroy();
    }
    // Without the flash the light follows the curve: 0.25 seconds into a maxTime of 0.5 it takes
    // the curve's value at 0.5.
    if (!postProcess) {
        if (lightSource) lightSource->intensity = curve(timer / maxTime);
    } else if (!PostProcessCam_Explode::IsActive()) {
        if (lightSource) lightSource->setEnabled(false);
        if (shadowCaster) shadowCaster->setOn(false);
        endFlash();
    }
}

void GlowExplosion::onStart() {
    Explosion::onStart();
    for (ParticleSystem* particles : object().getAllInChildren<ParticleSystem>())
        pSys.push_back(particles);
}

void GlowExplosion::onFrame() {
    static const ValueName glow = "_Glow";
    Explosion::onFrame();
    // Also keeps a maxGlowTime of 0 away from the division.
    if (gTimer >= maxGlowTime) return;
    gTimer += Clock::frameTime();
    // A curve at 0 leaves a glow of 1; at 0.5, with a maxGlow of 4, it is 3.
    for (ParticleSystem& particles : living(pSys))
        particles.properties.set(glow, curve(gTimer / maxGlowTime) * maxGlow + 1);
}
