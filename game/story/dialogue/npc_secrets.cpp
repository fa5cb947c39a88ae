/*
 * Chooses which shrine secret the character tells and writes its text id into speech_id[0] before
 * the base class speaks. A rotation counter in the save moves on with each choice, so the next
 * talk can pick another secret. Without threeSecrets the choice is made in Trigger; with it,
 * onStart makes the choices ahead into decidedSecrets and TryTellSecret hands them out one per
 * call. TryPlayOutro relies on the flag that the latest choice left behind.
 */
#include "game/story/dialogue/npc_secrets.h"

#include "game/core/game_save.h"
#include "game/story/cutscenes/cutscene.h"

COMPONENT(NPCSecrets, NPCCharacter,
          FIELDS(secretIds, threeSecrets, outroSpeech) CALLS(TryTellSecret, TryPlayOutro))

namespace {

constexpr const char* rotationKey = "secrets_number";

/// What the player has once he knows the way to a shrine. Nobody speaks of others.
const std::unordered_map<std::string_view, const char*> neededFor = {
    {"shrine_forest_edge", ""},  // from the beginning
    {"shrine_hall", ""},
    {"shrine_graveyard", "hall_graveyard_door"},
    {"shrine_graveyard_crow", "hall_graveyard_door"},
    {"shrine_crypt", "hall_graveyard_door"},
    {"shrine_crypt_drain", "hall_graveyard_door"},
    {"shrine_gardens", "hall_gardens_door"},
    {"shrine_mansion", "mansion_door"},
    {"shrine_forest", "forest_door"},
    {"shrine_forest_parade", "forest_door"},
    {"shrine_swamp", "swamp_door"},
    {"shrine_swamp_weir", "swamp_door"},
    {"shrine_fortress", "hall_fortress_door"},
    {"shrine_high_pass", "mountaintops_door"},
    {"shrine_mountaintops", "mountaintops_door"},
    {"shrine_registry", "hall_number"},  // all five of the great ones
};

bool alreadyGotThisSecret(const std::string& id) {
    return GameSave::GetSaveData()->IsKeyUnlocked(id);
}

// An id without an entry in neededFor is not attainable, though chooseSecret still counts it as
// missing while it is locked. A new shrine needs a row in the table before it can be told.
bool secretAttainable(const std::string& id) {
    const bool isFound = alreadyGotThisSecret(id);
    logInfo("NPC SECRET CheckSecret: ", id, " is unlocked?: ", isFound);
    const auto needed = neededFor.find(id);
    if (isFound || needed == neededFor.end()) return false;
    return !*needed->second || GameSave::GetSaveData()->IsKeyUnlocked(needed->second);
}

}  // namespace

void NPCSecrets::onStart() {
    NPCCharacter::onStart();
    if (!threeSecrets || speech_id.empty()) return;
    // Three rounds take the counter once round, so a value in range ends where it began. With two
    // attainable secrets the rotations 0, 1, 2 pick the first, the second and the first again, and
    // the repeat is dropped.
    for (int i = 0; i < rotationLength; ++i) {
        decideSecret();
        const std::string& id = speech_id[0].id;
        if (std::find(decidedSecrets.begin(), decidedSecrets.end(), id) == decidedSecrets.end())
            decidedSecrets.push_back(id);
    }
    for (const std::string& id : decidedSecrets) logInfo("J-DOG: ", id);
}

void NPCSecrets::Trigger() {
    if (!threeSecrets) decideSecret();
    NPCCharacter::Trigger();
}

void NPCSecrets::decideSecret() {
    if (speech_id.empty()) return;
    const auto save = GameSave::GetSaveData();
    int rotation = save->GetCountKey(rotationKey);
    if (rotation < 0 || rotation >= rotationLength) rotation = 0;
    speech_id[0].id = chooseSecret(rotation);
    logInfo("NPC SECRET Rotation: ", rotation);
    save->SetCountKey(rotationKey, (rotation + 1) % rotationLength);
}

/// The text about the attainable secret in this place, counted round and round.
std::string NPCSecrets::chooseSecret(int rotation) {
    std::vector<const std::string*> attainable;
    bool isAnyMissing = false;
    for (const SaveKey& id : secretIds) {
        isAnyMissing |= !alreadyGotThisSecret(id);
        if (secretAttainable(id)) attainable.push_back(&id);
    }
    dontShowOutro = attainable.empty();
    if (dontShowOutro) return isAnyMissing ? "jeff_secret_none_available" : "secret_done";
    // The order in secretIds matters: with five attainable, rotations 0 to 2 reach the first
    // three.
    const std::string& id = *attainable[std::size_t(rotation) % attainable.size()];
    logInfo("NPC SECRET CanGetSecret: ", id, " rot: ", rotation);
    return "secret_" + id;
}

void NPCSecrets::TryTellSecret() {
    if (!threeSecrets) return Trigger();
    logInfo("J-DOG check count: ", secretDisplayCount, " --- ", int(decidedSecrets.size()));
    if (secretDisplayCount < int(decidedSecrets.size())) {
        speech_id[0].id = decidedSecrets[std::size_t(secretDisplayCount)];
        logInfo("J-DOG: speech_id[0]", speech_id[0].id);
        if (cutscene) cutscene->PauseTimeline();  // first: without a text he goes on at once
        Trigger();
    }
    // Wraps at three, not at the list's size: with one decided secret the second and third calls
    // say nothing and leave the timeline running, and the fourth tells it again.
    secretDisplayCount = (secretDisplayCount + 1) % rotationLength;
}

void NPCSecrets::TryPlayOutro() {
    if (!outroSpeech || dontShowOutro) return;
    if (cutscene) cutscene->PauseTimeline();
    outroSpeech->Trigger();
}
