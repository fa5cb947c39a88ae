/*
 * Reads three boss keys in onStart and picks from them the next place, who speaks there and his
 * first line. The place hangs on the first two keys alone, the line on how many of the three are
 * set. The chosen id is written over the first entry of the speaker's list.
 */
#include "game/story/quests/key_decider.h"

#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/story/dialogue/npc_character.h"

COMPONENT(KeyDecider, Component,
          FIELDS(killedGrandma, killedFrog, killedYeti, showGrandma, showForest, showMountain,
                 granIntro, frogIntro, yetiIntro, return1, return2, return3))

void KeyDecider::onStart() {
    const auto isSet = [](const Ref<BaseKey>& key) { return key && key->IsUnlocked(true); };
    const bool grandma = isSet(killedGrandma), frog = isSet(killedFrog), yeti = isSet(killedYeti);

    // With only the frog beaten, the way still leads to grandma, but one boss counts, so granIntro
    // says return2.
    const bool toMountain = grandma && frog, toForest = grandma && !frog;
    const Ref<SceneObject>& next = toMountain ? showMountain : toForest ? showForest : showGrandma;
    const Ref<NPCCharacter>& intro = toMountain ? yetiIntro : toForest ? frogIntro : granIntro;
    if (next) next->setOn(true);
    for (const char* soul : {"oldcrow_soul_1", "oldcrow_soul_2", "oldcrow_soul_3"})
        GameSave::GetSaveData()->SetKeyState(soul, false);

    const int beaten = grandma + frog + yeti;
    if (!intro || intro->speech_id.empty()) return;
    intro->speech_id[0].id = beaten == 0 ? return1 : beaten == 1 ? return2 : return3;
    logInfo("Set Crow speech: ", intro->speech_id[0].id);
}
