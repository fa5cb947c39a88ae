/*
 * Counts smashed pots by group in a map that GameSave holds, and adds a pot that fires a spell
 * when hit. Smashing raises the count and UnSmash lowers it, while wholeGroup marks a group as
 * finished.
 */
#include "game/world/objects/pots/pot_key.h"

#include "game/actors/bullet.h"
#include "game/core/sound_engine.h"
#include "game/rooms/game_room.h"
#include "game/world/objects/pots/broken_heal_pot.h"

COMPONENT(PotKey, Pot, FIELDS(keyId, breakSound))
COMPONENT(PotSpell, PotKey, FIELDS(spellTemplate))

namespace {

constexpr int wholeGroup = 100;

}  // namespace

// --- The groups

void PotKey::Smash(const std::string& id) {
    logInfo("Inc counter");
    // A group not seen before starts from 0 here.
    ++smashList[id];
}

void PotKey::UnSmash(const std::string& id) {
    const auto group = smashList.find(id);
    // A finished group stays finished.
    if (group != smashList.end() && group->second < wholeGroup) --group->second;
}

int PotKey::GetSmashCount(const std::string& id) {
    const auto group = smashList.find(id);
    return group == smashList.end() ? 0 : group->second;
}

void PotKey::SmashedAll(const std::string& id) {
    if (smashList.contains(id)) smashList[id] = wholeGroup;
}

void PotKey::ResetSmash(const std::string& id) {
    if (smashList.contains(id)) smashList[id] = 0;
}

// --- PotKey

void PotKey::onStart() {
    Pot::onStart();
    // After the base's start; the shards now go to the room, not with the smashed form.
    dissolveShrapnel = false;
    if (GetSmashCount(keyId) >= wholeGroup)
        object().destroy();
    else
        ResetSmash(keyId);
}

void PotKey::smashedPot() {
    Smash(keyId);
    SoundEngine::Event(breakSound, &object());
}

void PotKey::checkHealer(SceneObject& smashedForm) {
    auto* healer = smashedForm.get<BrokenHealPot>();
    if (!healer) return;
    smashedForm.setParent(object().parent());
    // Passes its own group, where the base passes a fixed one.
    healer->Init(keyId, startPos, startRot);
}

// --- PotSpell

void PotSpell::onStart() {
    PotKey::onStart();
    // Undoes what PotKey's start has just set, so the order matters.
    dissolveShrapnel = true;
}

void PotSpell::hit(Vec3 direction) {
    constexpr float power = 2;
    if (!spellTemplate) return;
    SoundEngine::Event("PotGhostAppear", &object());
    const Ref<SceneObject> spell = spawn(spellTemplate, object().position() + axis::up, noTurn,
                                         GameRoom::GetCurrentContents());
    if (auto* bullet = spell->get<Bullet>()) bullet->Shoot(direction, power);
}

void PotSpell::smashedPot() {
    PotKey::smashedPot();
    SoundEngine::Event("MagicPotBreak", &object());
}
