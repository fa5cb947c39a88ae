#include "game/world/objects/targets/hit_signal.h"

COMPONENT(HitSignal, DamageableCharacter, FIELDS(target, message))

bool HitSignal::ReceiveDamage(float, float, Vec3 originPos, Vec3 hitPos, DamageType, float) {
    constexpr float neverDead = 999;
    if (target) target->send(message, {}, Receiver::required);
    currentHealth = neverDead;
    return DamageableCharacter::ReceiveDamage(1, 1, originPos, hitPos, DamageType::Standard, 1);
}
