/*
 * Turns lost health into dripping and light, takes the hits, and holds the dead knight where he
 * fell. KnightBoss adds glow on top through overrideGlow during a journey.
 */
#include "game/bosses/knight/knight_damageable.h"

#include "engine/animation/animator.h"
#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/core/game_config.h"
#include "game/core/sound_engine.h"

COMPONENT(KnightDamageable, DamageableCharacter,
          FIELDS(flashMaterial, curve, pulseCurve, particleDripper))

void KnightDamageable::onStart() {
    DamageableCharacter::onStart();
    need(*this, particleDripper, anim);
}

void KnightDamageable::onFrame() {
    constexpr float firstDrips = 0.2f, dripRate = 25, shineThrough = 0.25f;
    static const ValueName slice = "_SliceAmount", glow = "_Glow";
    DamageableCharacter::onFrame();
    const float lost = 1 - GetCurrentHealthPercent();
    // No drips until a fifth of his health is lost; at half health the rate is 7.5.
    particleDripper->rate = std::max((lost - firstDrips) * dripRate, 0.0f);
    const float least = lost * shineThrough;
    // With the flash curve at 0, hidden is 1 at full health and 0.75 at half; a flash pulls it
    // down and so raises the light.
    const float hidden = (1 - curve(flashTween)) * (1 - least) - least;
    pulseTime = repeat(pulseTime + Clock::frameTime() * 0.5f, 1);
    countDown(flashTween, Clock::frameTime());
    const float light = ((1 - hidden) * 9 + 1) * 0.5f;
    for (Drawable& one : living(flashMaterial)) {
        one.properties.set(slice, hidden - overrideGlow);
        one.properties.set(glow, light + overrideGlow * 4 + light * pulseCurve(pulseTime));
    }
}

bool KnightDamageable::ReceiveDamage(const Hit& hit) {
    constexpr int upperBody = 1;
    if (!IsInvul()) anim->playAt("Flinch", 0, upperBody);
    DamageableCharacter::ReceiveDamage(hit);
    particleDripper->emit(5);
    // Added, not set, so quick hits lengthen the flash.
    if (GameConfig::CanFlashEnemies()) flashTween += 0.15f;
    return true;
}

void KnightDamageable::Die() {
    if (calledDie) return;
    calledDie = true;
    onDeathActions();
    anim->setBool("dead", true);
    // Taken after the death actions, in case they move him; updateDead() puts him back here.
    position = object().position();
    SoundEngine::Event("BossDead", &object());
}
