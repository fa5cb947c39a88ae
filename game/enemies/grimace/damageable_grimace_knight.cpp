/*
 * Sorts hits on the knight into those refused, wasted, wounding or spent on his shields.
 * ReceiveDamage() chooses; blows on closed shields go to wearDown(), which sums them in
 * shieldStamina and, past the limit, has the AI open up. onFrame() lets the sum fall again after a
 * pause and passes it, as a share of the limit, to the AI and the shield meshes.
 */
#include "game/enemies/grimace/damageable_grimace_knight.h"

#include "engine/core/living.h"
#include "engine/render/particle_system.h"
#include "game/core/sound_engine.h"
#include "game/enemies/grimace/ai_grimace_knight.h"
#include "game/input_camera/screen_shake.h"

COMPONENT(DamageableGrimaceKnight, DamageSingle,
          FIELDS(maxShieldStamina, recoverTime, meshes, shieldMeshes))
COMPONENT(GrimaceShield, DamageableCharacter)

void DamageableGrimaceKnight::onStart() {
    DamageSingle::onStart();
    need(*this, knight, shields);
}

// --- Hits

/// What burns or drowns him comes from no side.
bool DamageableGrimaceKnight::isOpenTo(Vec3 originPos, DamageType type) const {
    // Between unit vectors 0.7 lets in what comes from within about 45 degrees of straight ahead,
    // height included.
    constexpr float front = 0.7f;
    constexpr DamageType fromAnywhere[] = {DamageType::Fire, DamageType::FireDot, DamageType::Drown,
                                           DamageType::Projectile};
    return std::count(std::begin(fromAnywhere), std::end(fromAnywhere), type) > 0 ||
           dot(unit(originPos - object().position()), object().forward()) > front;
}

// False means only that he was untouchable just now; a blow from the side or on the shields still
// returns true. Hits of 0.5 or less get past that check, and explosions are checked and timed
// apart from other blows.
bool DamageableGrimaceKnight::ReceiveDamage(const Hit& hit) {
    constexpr float alwaysHurts = 0.5f;
    const bool isExplosion = hit.type == DamageType::Explosion;
    if (hit.damage > alwaysHurts && (isExplosion ? IsInvulExp() : IsInvul())) return false;
    if (!isOpenTo(hit.from, hit.type)) return true;
    if (!knight->IsDefending() || hit.type == DamageType::Drown) {
        DamageSingle::ReceiveDamage(hit);
        return true;
    }
    (isExplosion ? explosionInvulTimer : invulTimer) = maxInvulTime;
    wearDown(hit.damage);
    return true;
}

// --- The shields

void DamageableGrimaceKnight::wearDown(float dmg) {
    constexpr float pause = 1;
    recoverPauseTimer = pause;
    shieldStamina += dmg;
    // With a limit of 2.5, quick blows of 1 bring the sum to 1, 2 and 3, so the third breaks them;
    // a sum of exactly 2.5 still holds.
    if (shieldStamina > maxShieldStamina) {
        shieldStamina = 0;
        knight->BreakDefence();
        SoundEngine::Event("GrimaceShieldBreak", &object());
        const Vec3 here = object().position();
        shields->ReceiveDamage({.from = here});
    } else {
        SoundEngine::Event("GrimaceShieldDamage", &object());
    }
    shields->EmitRubble();
}

void DamageableGrimaceKnight::onFrame() {
    static const ValueName cracked = "_Cracked";
    DamageSingle::onFrame();
    countDown(recoverPauseTimer, Clock::frameTime());
    // At the default 2.5 in 5 seconds this mends 0.5 a second, so a sum of 2 is gone 4 seconds
    // after the pause.
    if (recoverPauseTimer <= 0)
        countDown(shieldStamina, Clock::frameTime() / recoverTime * maxShieldStamina);
    const float worn = shieldStamina / maxShieldStamina;
    knight->SetShieldStamina(worn);
    for (Drawable& one : living(shieldMeshes)) one.properties.set(cracked, clamp01(worn));
}

void DamageableGrimaceKnight::setCrackAmount(float c) {
    static const ValueName cracked = "_Cracked";
    for (Drawable& one : living(meshes)) one.properties.set(cracked, c);
}

void DamageableGrimaceKnight::Die() {
    if (std::exchange(calledDie, true)) return;
    logInfo("DIE");
    ScreenShake::ShakeXY(15, 15, 8, 0);
    if (currentDamageType == DamageType::Drown) keepSoulOf(knight->ragdollPrefab);
    onDeathActions();
    knight->Die();
}

// --- GrimaceShield

void GrimaceShield::onStart() {
    DamageableCharacter::onStart();
    need(*this, shieldRubble);
}

bool GrimaceShield::ReceiveDamage(const Hit& hit) {
    DamageableCharacter::ReceiveDamage(hit);
    if (IsAlive()) AddHealth(hit.damage);
    return true;
}

void GrimaceShield::EmitRubble() {
    constexpr int fewest = 5, most = 9;
    shieldRubble->emit(chance().range(fewest, most + 1));
}
