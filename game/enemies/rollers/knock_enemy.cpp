/*
 * Decides whether a hit hurts a roller or only steers it. On its feet the base class handles the
 * hit; curled up, it gets a new direction and no damage.
 */
#include "game/enemies/rollers/knock_enemy.h"

#include "game/actors/game_tools.h"
#include "game/actors/steering.h"
#include "game/core/sound_engine.h"
#include "game/enemies/rollers/ai_roller.h"

COMPONENT(KnockEnemy, DamageableCharacter)

void KnockEnemy::onStart() {
    DamageableCharacter::onStart();
    need(*this, roller);
}

void KnockEnemy::activateInvulFrames(DamageType type) {
    (type == DamageType::Explosion ? explosionInvulTimer : invulTimer) = maxInvulTime;
}

bool KnockEnemy::ReceiveDamage(const Hit& hit) {
    constexpr float hitStop = 0.07f, strong = 3;
    // Drowning goes to the base class even when it is curled up.
    if (!roller->IsTurtled() || hit.type == DamageType::Drown)
        return DamageableCharacter::ReceiveDamage(hit);
    if (hit.type == DamageType::FireDot) return false;  // no blow: the shell keeps the flames out
    // The base ReceiveDamage is bypassed from here on, so the timer is started by hand.
    activateInvulFrames(hit.type);
    roller->ChangeDirection(unit(steeredWay()));
    GameTools::Wait(hitStop);
    SoundEngine::Event(hit.damage >= strong ? "FullPowerProjectileReturn" : "ProjectileReturn",
                       &object());
    return true;
}
