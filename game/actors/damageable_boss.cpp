#include "game/actors/damageable_boss.h"

#include "game/input_camera/screen_shake.h"

COMPONENT(DamageableBoss, DamageableCharacter)

bool DamageableBoss::ReceiveDamage(float dmg, float poiseDmg, Vec3 originPos, Vec3 hitPos,
                                   DamageType type, float hitForce) {
    if (!isEnabled()) return false;
    if (IsAlive())
        DamageableCharacter::ReceiveDamage(dmg, poiseDmg, originPos, hitPos, type, hitForce);
    return true;
}

void DamageableBoss::Die() {
    ScreenShake::ShakeXY(15, 15, 8, 0);
    logInfo("BOSS DIE");
    object().send("OnDeath");
}
