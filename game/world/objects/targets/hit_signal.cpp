/*
 * Sends its message for each hit, refills its health, and passes on just where the hit came from
 * and landed.
 */
#include "game/world/objects/targets/hit_signal.h"

COMPONENT(HitSignal, DamageableCharacter, FIELDS(target, message))

bool HitSignal::ReceiveDamage(const Hit& hit) {
    constexpr float neverDead = 999;
    if (target) target->send(message, {}, Receiver::required);
    currentHealth = neverDead;
    return DamageableCharacter::ReceiveDamage({.from = hit.from, .at = hit.at});
}
