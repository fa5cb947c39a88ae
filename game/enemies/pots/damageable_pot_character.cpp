#include "game/enemies/pots/damageable_pot_character.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game/core/game_room.h"
#include "game/core/sound_engine.h"
#include "game/effects/short_effects.h"
#include "game/world/objects/pots/pot.h"

COMPONENT(DamageablePotCharacter, DamageableCharacter,
          FIELDS(potObject, chipNumber, lastHitShield, hasFinalHp))
COMPONENT(PotChipper, Component, FIELDS(dmg))

void DamageablePotCharacter::onStart() {
    DamageableCharacter::onStart();
    chipper = object().getInChildren<PotChipper>();
}

// --- Hits

bool DamageablePotCharacter::ReceiveDamage(float dmg, float poiseDmg, Vec3 originPos, Vec3 hitPos,
                                           DamageType type, float hitForce) {
    constexpr float alwaysHurts = 0.5f;
    const Blow blow{dmg, poiseDmg, originPos, hitPos, type, hitForce};
    if (!finishedStartup || dmg <= 0 || (dmg > alwaysHurts && IsInvul())) return false;
    if (maxHealth <= 1) return smashCarriedPot(blow);
    if (dmg < currentHealth) {
        chip(originPos, chipNumber * dmg);
        feel(blow);
        SoundEngine::Event("PotMimicHit", &object());
    } else if (hasFinalHp) {
        breakPot(blow);
    } else {
        feel(blow);
        SoundEngine::Event("EnemyKill", &object());
    }
    return true;
}

void DamageablePotCharacter::breakPot(Blow blow) {
    constexpr float softened = 0.5f, lastBit = 0.1f, poise = 5;
    chip(blow.origin, 0);
    logInfo("KILL SHOT");
    hasFinalHp = false;
    blow.poise = poise;
    if (lastHitShield) {
        blow.damage = softened;
        SetHealth(softened + lastBit);
    }
    feel(blow);
    if (lastHitShield) SetHealth(lastBit);
    object().send("Fear");
    SoundEngine::Event("PotSmash", &object());
}

bool DamageablePotCharacter::smashCarriedPot(Blow blow) {
    chip(blow.origin, 0);
    const Ref<Pot> pot = std::exchange(potObject, nullptr);
    if (!pot) return feel(blow);
    pot->object().setParent(object().parent());
    pot->ReceiveDamage(blow.damage, blow.poise, blow.origin, blow.place, blow.type, blow.force);
    const Vec3 here = object().position();
    const Ref<SceneObject> effect = deathPrefab;
    blow.damage = 1;
    blow.poise = 5;
    feel(blow);
    if (effect) spawn(effect, here);
    return true;
}

void DamageablePotCharacter::chip(Vec3 origin, float count) const {
    if (chipper) chipper->Chip(origin, count);
}

// --- Chunks

void PotChipper::onStart() {
    for (Body* chunk : object().getAllInChildren<Body>()) bodies.push_back(chunk);
    for (int left = int(bodies.size()); left > 0; --left)
        std::swap(bodies[std::size_t(left - 1)], bodies[std::size_t(chance().range(0, left))]);
}

void PotChipper::Chip(Vec3 origin, float count) {
    constexpr float all = 50;
    chipAccumulator += count <= 0 ? all : count;
    while (chipAccumulator >= 1) {
        chipAccumulator -= 1;
        if (index >= bodies.size()) return logInfo(" FINPOT: ", index);
        if (const Ref<Body>& chunk = bodies[index++]) pop(chunk->object(), origin);
    }
}

void PotChipper::pop(SceneObject& chunk, Vec3 origin) {
    constexpr float speed = 15;
    logInfo("Pop Chunk:  ", index - 1);
    if (auto* collider = chunk.get<Collider>()) collider->isTrigger = false;
    chunk.setParent(GameRoom::GetCurrentContents());
    Body& body = *chunk.get<Body>();
    body.isKinematic = false;
    body.setVelocity(unit(chunk.position() - origin) * speed);
    if (auto* dissolver = chunk.get<Dissolver>()) dissolver->Trigger();
    if (!wasFlashing(chunk) && std::exchange(deleteChunk, !deleteChunk)) chunk.destroy();
}

/// One that did gets its own look back.
bool PotChipper::wasFlashing(const SceneObject& chunk) const {
    const auto* renderer = chunk.get<Drawable>();
    if (!dmg || !renderer) return false;
    const auto place = std::find(dmg->mesh.begin(), dmg->mesh.end(), renderer);
    if (place == dmg->mesh.end()) return false;
    dmg->ResetMaterialMesh(int(place - dmg->mesh.begin()));
    *place = nullptr;
    return true;
}
