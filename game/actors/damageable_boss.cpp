/*
 * Reports hits on an enabled boss as landed, takes health only while he lives, and replaces the
 * common death with a shake and a message.
 */
#include "game/actors/damageable_boss.h"

#include "game/input_camera/screen_shake.h"

COMPONENT(DamageableBoss, DamageableCharacter)

bool DamageableBoss::ReceiveDamage(const Hit& hit) {
    if (!isEnabled()) return false;
    if (IsAlive()) DamageableCharacter::ReceiveDamage(hit);
    return true;
}

void DamageableBoss::Die() {
    ScreenShake::ShakeXY(15, 15, 8, 0);
    logInfo("BOSS DIE");
    object().send("OnDeath");
}
