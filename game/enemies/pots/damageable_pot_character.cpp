/*
 * Sorts each blow by what it would do to the health that is left, and sheds pot chunks to match.
 * DamageablePotCharacter decides between chipping, breaking the pot and dying; PotChipper holds
 * the chunks in a shuffled order and throws them off one by one. A character without a chipper
 * takes its blows just the same.
 */
#include "game/enemies/pots/damageable_pot_character.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/core/sound_engine.h"
#include "game/effects/short_effects.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(DamageablePotCharacter, DamageableCharacter,
          FIELDS(potObject, chipNumber, lastHitShield, hasFinalHp))
COMPONENT(PotChipper, Component, FIELDS(dmg))

void DamageablePotCharacter::onStart() {
    DamageableCharacter::onStart();
    chipper = object().getInChildren<PotChipper>();
}

// --- Hits

bool DamageablePotCharacter::ReceiveDamage(const Hit& hit) {
    constexpr float alwaysHurts = 0.5f;
    // A blow of at most 0.5 gets through even while it is invulnerable.
    if (!finishedStartup || hit.damage <= 0 || (hit.damage > alwaysHurts && IsInvul()))
        return false;
    if (maxHealth <= 1) return smashCarriedPot(hit);
    // With a health of 3, a blow of 1 chips and hurts; one of 3 or more breaks the pot if it still
    // has one, and otherwise goes through in full.
    if (hit.damage < currentHealth) {
        chip(hit.from, chipNumber * hit.damage);
        DamageableCharacter::ReceiveDamage(hit);
        SoundEngine::Event("PotMimicHit", &object());
    } else if (hasFinalHp) {
        breakPot(hit);
    } else {
        DamageableCharacter::ReceiveDamage(hit);
        SoundEngine::Event("EnemyKill", &object());
    }
    return true;
}

void DamageablePotCharacter::breakPot(Hit hit) {
    constexpr float softened = 0.5f, lastBit = 0.1f, poise = 5;
    chip(hit.from, 0);
    logInfo("KILL SHOT");
    hasFinalHp = false;
    hit.poise = poise;
    if (lastHitShield) {
        hit.damage = softened;
        // Raised to 0.6 first, so that the softened blow of 0.5 leaves 0.1 and does not kill.
        SetHealth(softened + lastBit);
    }
    DamageableCharacter::ReceiveDamage(hit);
    // Set once more, so that exactly the last bit is left whatever the base class took off.
    if (lastHitShield) SetHealth(lastBit);
    object().send("Fear");
    SoundEngine::Event("PotSmash", &object());
}

bool DamageablePotCharacter::smashCarriedPot(Hit hit) {
    chip(hit.from, 0);
    // Taken out of the field, so that the pot is smashed only once; later blows go straight to the
    // base class.
    const Ref<Pot> pot = std::exchange(potObject, nullptr);
    if (!pot) return DamageableCharacter::ReceiveDamage(hit);
    pot->object().setParent(object().parent());
    pot->ReceiveDamage(hit);
    // Place and effect are copied first, because the blow below may be the end of this object.
    const Vec3 here = object().position();
    const Ref<SceneObject> effect = deathPrefab;
    hit.damage = 1;
    hit.poise = 5;
    DamageableCharacter::ReceiveDamage(hit);
    spawn(effect, here);
    return true;
}

void DamageablePotCharacter::chip(Vec3 origin, float count) const {
    if (chipper) chipper->Chip(origin, count);
}

// --- Chunks

void PotChipper::onStart() {
    for (Body* chunk : object().getAllInChildren<Body>()) bodies.push_back(chunk);
    // Shuffles from the back, so that the chunks do not go in the order of the hierarchy.
    for (int left = int(bodies.size()); left > 0; --left)
        std::swap(bodies[std::size_t(left - 1)], bodies[std::size_t(chance().range(0, left))]);
}

void PotChipper::Chip(Vec3 origin, float count) {
    constexpr float all = 50;
    // Fractions add up: two blows worth 0.5 each knock off one chunk, at the second. A count of
    // zero is worth 50 chunks.
    chipAccumulator += count <= 0 ? all : count;
    while (chipAccumulator >= 1) {
        chipAccumulator -= 1;
        if (index >= bodies.size()) return logInfo(" FINPOT: ", index);
        // A chunk that no longer exists still uses up its turn.
        if (const Ref<Body>& chunk = bodies[index++]) pop(chunk->object(), origin);
    }
}

void PotChipper::pop(SceneObject& chunk, Vec3 origin) {
    constexpr float speed = 15;
    logInfo("Pop Chunk:  ", index - 1);
    if (auto* collider = chunk.get<Collider>()) collider->isTrigger = false;
    // Belongs to the room from now on, so that it does not move along with the character.
    chunk.setParent(GameRoom::GetCurrentContents());
    Body& body = *chunk.get<Body>();
    body.isKinematic = false;
    body.setVelocity(unit(chunk.position() - origin) * speed);
    if (auto* dissolver = chunk.get<Dissolver>()) dissolver->Trigger();
    // Chunks that flashed always stay and do not count here; of the others the first stays, the
    // second is destroyed, and so on.
    if (!wasFlashing(chunk) && std::exchange(deleteChunk, !deleteChunk)) chunk.destroy();
}

/// One that did gets its own look back.
bool PotChipper::wasFlashing(const SceneObject& chunk) const {
    const auto* renderer = chunk.get<Drawable>();
    if (!dmg || !renderer) return false;
    const auto place = std::find(dmg->mesh.begin(), dmg->mesh.end(), renderer);
    if (place == dmg->mesh.end()) return false;
    // The look is reset by index while the entry still stands. The entry is then emptied and not
    // erased, which keeps the indices of the others valid.
    dmg->ResetMaterialMesh(int(place - dmg->mesh.begin()));
    *place = nullptr;
    return true;
}
