/*
 * Compares a count in the save with the number wanted, once a second, and hands the difference to
 * a speech bubble. When nothing remains, the finished key is set and the counter switches itself
 * off; with that key set it does so at the next start too. The pot counter also looks through its
 * regions after a talk and lets a second line name the first one with a pot missing. The shrine
 * counter only adds a key at the start.
 */
#include "game/story/quests/quest_counters.h"

#include "game/core/game_save.h"
#include "game/story/dialogue/npc_character.h"
#include "game/story/dialogue/npc_speech_bubble.h"

COMPONENT(QuestCounter, Component, FIELDS(speechBubble, trackId, finishedId, finalId))
COMPONENT(PotCounter, QuestCounter,
          FIELDS(maxPlants, lastLocationLine, ids_forest, ids_dungeon, ids_swamp, ids_fortress,
                 ids_fortress_outside, ids_mountaintops, ids_graveyard, ids_crypt, ids_gardens,
                 ids_mansion, ids_basement_lab, ids_connect_caves) CALLS(SpeechComplete, debug))
COMPONENT(ShrineCounter, QuestCounter, FIELDS(maxShrines, overrideFirstIfThisKeyOpen))

// --- QuestCounter

void QuestCounter::onStart() {
    if (GameSave::GetSaveData()->IsKeyUnlocked(finishedId)) return setEnabled(false);
    count();
}

void QuestCounter::onStep() {
    checkTimer += Clock::frameTime();
    if (checkTimer < 1) return;
    checkTimer = 0;
    count();
}

// With 30 wanted and 29 found, 1 remains and finalId is set; at 30 the finished key follows. More
// than wanted still gives 0. The bubble gets its number before the return, so it also hears the 0.
void QuestCounter::count() {
    const auto save = GameSave::GetSaveData();
    const int remaining = std::max(wanted() - save->GetCountKey(trackId), 0);
    if (speechBubble) speechBubble->SetIntegerInjectionValue(remaining);
    if (remaining == 1 && !finalId.empty()) save->SetKeyState(finalId, true);
    if (remaining > 0) return;
    save->SetKeyState(finishedId, true);
    setEnabled(false);
}

// --- PotCounter

namespace {

// The name becomes the end of a text id, so "swamp" gives "pothead_pots_swamp"; a changed name
// needs a text to match. The second member points to a list within the counter, which lets one
// table serve whichever counter is passed in.
struct Region {
    const char* name;
    std::vector<SaveKey> PotCounter::*pots;
};
/// In the order in which he thinks of them.
constexpr Region regions[] = {
    {"forest", &PotCounter::ids_forest},
    {"dungeon", &PotCounter::ids_dungeon},
    {"swamp", &PotCounter::ids_swamp},
    {"fortress", &PotCounter::ids_fortress},
    {"fortress_outside", &PotCounter::ids_fortress_outside},
    {"mountaintops", &PotCounter::ids_mountaintops},
    {"graveyard", &PotCounter::ids_graveyard},
    {"crypt", &PotCounter::ids_crypt},
    {"gardens", &PotCounter::ids_gardens},
    {"mansion", &PotCounter::ids_mansion},
    {"basement_lab", &PotCounter::ids_basement_lab},
    {"connect_caves", &PotCounter::ids_connect_caves},
};

const Region* firstWithMissingPot(const PotCounter& counter) {
    const auto save = GameSave::GetSaveData();
    for (const Region& region : regions)
        for (const SaveKey& pot : counter.*region.pots)
            if (!save->IsKeyUnlocked(pot)) {
                logInfo("POT_ID checking: ", pot, " key still not unlocked");
                // The table lasts as long as the program, so the pointer stays valid after the
                // return.
                return &region;
            }
    return nullptr;
}

}  // namespace

// The keys are members of the base class, so they are set in the body and not in an initializer
// list.
PotCounter::PotCounter() {
    trackId = "plant_count";
    finishedId = "allplants";
}

void PotCounter::onStart() {
    QuestCounter::onStart();
    canShowLastLine = GameSave::GetSaveData()->IsKeyUnlocked("pothead_nightgarden1");
}

void PotCounter::onStep() {
    QuestCounter::onStep();
    if (countDown(repeatDelay, Clock::frameTime()) && lastLocationLine) lastLocationLine->Trigger();
}

// The first talk only sets the flag, unless onStart found the key already unlocked. A later talk
// puts the region's id into the line and starts the delay; onStep triggers the line when it has
// run out.
void PotCounter::SpeechComplete() {
    constexpr float pause = 0.5f;
    if (!std::exchange(canShowLastLine, true)) return;
    const Region* region = firstWithMissingPot(*this);
    if (!region || !lastLocationLine || lastLocationLine->speech_id.empty()) return;
    lastLocationLine->speech_id[0].id = text::join("pothead_pots_", region->name);
    repeatDelay = pause;
}

// One call serves one region and moves on to the next; after the last region it does nothing.
void PotCounter::debug() {
    if (debugCount >= std::size(regions)) return;
    const auto save = GameSave::GetSaveData();
    for (const SaveKey& pot : this->*regions[debugCount++].pots) {
        save->SetKeyState(pot, true);
        save->AddToCountKey("plant_count", 1);
        logInfo("POT_ID Unlocking: ", pot, " count: ", save->GetCountKey("plant_count"));
    }
}

// --- ShrineCounter

ShrineCounter::ShrineCounter() {
    trackId = "shrine_count";
    finishedId = "allshrines";
}

void ShrineCounter::onStart() {
    const auto save = GameSave::GetSaveData();
    // Stands before the base's start, which returns early when the quest is finished.
    if (!overrideFirstIfThisKeyOpen.empty() && save->IsKeyUnlocked(overrideFirstIfThisKeyOpen))
        save->SetKeyState("stl_bigcrow_1", true);
    QuestCounter::onStart();
}
