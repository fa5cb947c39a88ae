/*
 * Keeps the lord's health at or above a floor and turns reaching it into the end of a phase
 * instead of a death. ReceiveDamage() and handleNoHealth() both lead to endPhase(), which passes
 * the news on to the boss script once. Each frame the share of health is turned into a glow and
 * written, with a spreading ring, to the properties of his meshes.
 */
#include "game/bosses/lord_of_doors/damageable_lord_of_doors.h"

#include "engine/core/living.h"
#include "engine/render/line_renderer.h"
#include "engine/render/mesh_renderer.h"
#include "game/bosses/lord_of_doors/lord_brain.h"
#include "game/bosses/lord_of_doors/lord_spaghetti.h"
#include "game/core/sound_engine.h"

COMPONENT(DamageableLordOfDoors, DamageableCharacter,
          FIELDS(startHp, lowHpThreshold, bossScript, isGauntlet, lodSpaghetti, glowCurve))

void DamageableLordOfDoors::onStart() {
    DamageableCharacter::onStart();
    // Set after the base's start, so that startHp is what counts in the end.
    currentHealth = startHp;
}

bool DamageableLordOfDoors::ReceiveDamage(const Hit& hit) {
    if (!DamageableCharacter::ReceiveDamage(hit)) return false;
    // With a floor of 10, a hit that leaves 7 puts him back to 10 and ends the phase; one that
    // leaves exactly 10 doesn't.
    if (currentHealth < lowHpThreshold) {
        currentHealth = lowHpThreshold;
        endPhase();
    }
    return true;
}

void DamageableLordOfDoors::handleNoHealth(Vec3, Vec3, Vec3) {
    logInfo("LOD NO HP");
    currentHealth = lowHpThreshold;
    endPhase();
}

void DamageableLordOfDoors::endPhase() {
    // The flag is set even where there is no script, and later hits at the floor end here.
    if (std::exchange(didLoadNextPhase, true) || !bossScript) return;
    if (isGauntlet) SoundEngine::Event("Lord_GauntletPhaseEnd", &object());
    bossScript->NextPhase();
}

// --- His cracks

void DamageableLordOfDoors::onFrame() {
    DamageableCharacter::onFrame();
    showCracks();
}

void DamageableLordOfDoors::ExternalUpdate() { onFrame(); }

void DamageableLordOfDoors::showCracks() {
    constexpr float widest = 30, beyond = 34, dimTime = 0.2f;
    const float time = Clock::frameTime();
    // For 0.2 s after a hit the curve is read at a lower share: at half health and 0.1 s left, at
    // 0.4.
    if (JustGotHit())
        dmgPulse = dimTime - time;
    else
        countDown(dmgPulse, time);
    // The blend slows down as it nears its goal, so the goal lies beyond the widest radius;
    // otherwise the ring would hardly get there and start again from 0.
    pulseRadius = pulseRadius < widest ? blend(pulseRadius, beyond, 0.8f * time) : 0;
    const float glow = crackGlow(GetCurrentHealthPercent() - dmgPulse);
    for (Drawable& one : living(mesh)) showCracks(one, glow);
}

float DamageableLordOfDoors::crackGlow(float health) const {
    constexpr float least = 0.01f;
    const float glow = glowCurve(health);
    return glow > 0 ? glow : least;
}

void DamageableLordOfDoors::showCracks(Drawable& on, float amount) const {
    static const ValueName cracks = "_CrackAmount", origin = "_PulseOrigin",
                           radius = "_PulseRadius";
    on.properties.set(cracks, amount);
    // The ring starts from the lord's own place, also on a form that stands in for him.
    on.properties.set(origin, object().position());
    on.properties.set(radius, pulseRadius);
}

void DamageableLordOfDoors::ApplyCracksExternal(SceneObject& form) {
    const float glow = crackGlow(GetCurrentHealthPercent());
    for (Drawable* one : form.getAllInChildren<Drawable>(true))
        if (!one->object().get<TrailRenderer>()) showCracks(*one, glow);
    if (lodSpaghetti) lodSpaghetti->SetCracks(glow);
}
