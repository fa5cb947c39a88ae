/*
 * Chooses a speech by the saved number of visits and offers a repeat once it has been heard. The
 * first speech unlocks lockId, which the repeat requires; onStart and onDestroy clear that key, so
 * it lasts for one visit. The first Trigger raises the counter.
 */
#include "game/story/dialogue/npc_zezeduvud.h"

#include "game/core/game_save.h"

COMPONENT(NPCZezeduvud, NPCCharacter, FIELDS(speechCounterId, speechPerSceneReload))

void NPCZezeduvud::lock(bool on) const {
    if (!lockId.empty() && GameSave::currentSave) GameSave::currentSave->SetKeyState(lockId, on);
}

void NPCZezeduvud::onStart() {
    NPCCharacter::onStart();
    lockId = speechCounterId + "_lock";
    lock(false);
    if (speechPerSceneReload.empty()) return;

    const int visit = GameSave::GetSaveData()->GetCountKey(speechCounterId);
    // With three speeches, visit 2 gets the third; from visit 3 on it is the first again.
    const bool isNew = visit >= 0 && visit < int(speechPerSceneReload.size());
    logInfo("JEFF: ", isNew ? visit : 0);
    SpeechKey first = speechPerSceneReload[isNew ? std::size_t(visit) : 0];
    first.unlocks = lockId;
    SpeechKey again = first;
    again.id += "_re";
    again.requiredKey = lockId;
    again.unlocks.clear();
    speech_id = {first, again};
}

void NPCZezeduvud::Trigger() {
    NPCCharacter::Trigger();
    if (!std::exchange(playedOnce, true))
        GameSave::GetSaveData()->AddToCountKey(speechCounterId, 1);
}

void NPCZezeduvud::onDestroy() { lock(false); }
