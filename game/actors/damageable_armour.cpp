/*
 * Three variations on how a character takes a hit, each wrapped around
 * DamageableCharacter::ReceiveDamage. The shield looks at its health afterwards and breaks once,
 * the armour compares it with a threshold and sheds a piece, and the dodger may avoid the blow
 * before it counts.
 */
#include "game/actors/damageable_armour.h"

#include "engine/core/living.h"
#include "engine/physics/body.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"

COMPONENT(DamageableShield, DamageableCharacter, FIELDS(master, destroyObj))
COMPONENT(DamageableArmor, DamageableCharacter,
          FIELDS(armorDisable, armorTemplate, armorBone, hpReq))
COMPONENT(DamageableCharacterDodge, DamageableCharacter,
          FIELDS(maxCooldownTime, canDoDodge, dodgeChance))

// --- DamageableShield

bool DamageableShield::ReceiveDamage(const Hit& hit) {
    // A broken shield still reports a hit, but does not break a second time.
    if (!IsAlive()) return true;
    DamageableCharacter::ReceiveDamage(hit);
    if (IsAlive()) {
        SoundEngine::Event("BruteShieldTakeDamage", &object());
        return true;
    }
    SoundEngine::Event("BruteShieldBreak", &object());
    if (master) master->send("ShieldBroken", {}, Receiver::required);
    for (Drawable* one : object().getAllInChildren<Drawable>()) one->setEnabled(false);
    for (SceneObject& one : living(destroyObj)) one.destroy();
    return true;
}

// --- DamageableArmor

bool DamageableArmor::ReceiveDamage(const Hit& hit) {
    DamageableCharacter::ReceiveDamage(hit);
    // Only one piece goes per call. With hpReq 6 and 3, a blow from 8 down to 2 takes the first,
    // and the second waits for the next call. The shorter list sets the limit.
    if (armorIndex < std::min(armorDisable.size(), hpReq.size()) &&
        currentHealth < hpReq[armorIndex])
        loseArmour(hit.from);
    return true;
}

void DamageableArmor::loseArmour(Vec3 origin) {
    constexpr float speed = 10;
    constexpr int flashes = 7;
    const std::size_t which = armorIndex++;
    if (armorDisable[which]) armorDisable[which]->setOn(false);
    // Without a template or a bone for it the piece just disappears from the body.
    if (which >= std::min(armorTemplate.size(), armorBone.size()) || !armorBone[which]) return;
    const auto piece = spawn(armorTemplate[which], armorBone[which]->position(),
                             armorBone[which]->rotation(), GameRoom::GetCurrentContents());
    if (!piece) return;
    if (auto* flying = piece->getInChildren<Body>())
        flying->setVelocity((unit(flying->object().position() - origin) + axis::up) * speed);
    // The loose piece was spawned a moment ago; ForceFlash starts it if need be.
    if (auto* glowing = piece->get<DamageableCharacter>())
        glowing->ForceFlash(flashes, DamageType::Standard);
}

// --- DamageableCharacterDodge

bool DamageableCharacterDodge::dodges(const char* how) {
    constexpr float outOfReach = 0.1f;
    // The roll comes last, so it is made only when a dodge is possible at all.
    if (!canDoDodge || cooldownTimer > 0 || chance().value() >= dodgeChance) return false;
    object().send(how);
    // For 0.1 seconds the same attack can't catch him after all.
    SetInvul(outOfReach);
    OnCooldown();
    return true;
}

bool DamageableCharacterDodge::ReceiveDamage(const Hit& hit) {
    if (!finishedStartup || !IsAlive() || dodges("DoDodge")) return false;
    if (!DamageableCharacter::ReceiveDamage(hit)) return false;
    // A blow that lands ends the wait, so he may dodge the very next one.
    cooldownTimer = 0;
    return true;
}

void DamageableCharacterDodge::IsBeingHomedOn(Bullet* bullet) {
    DamageableCharacter::IsBeingHomedOn(bullet);
    dodges("DoSideDodge");
}

void DamageableCharacterDodge::onStep() {
    DamageableCharacter::onStep();
    countDown(cooldownTimer, Clock::stepTime);
}
