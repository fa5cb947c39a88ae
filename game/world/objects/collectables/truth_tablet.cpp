/*
 * Counts picked-up tablets and shards in the save and fades an image by its alpha. The two share
 * only the scene's isShard switch: a pickup writes counters, while doFadeIn, doFadeOut and endAll
 * just set flags and a time that onFrame works off. The shard's speech is chosen at the start,
 * from the count before this shard is added.
 */
#include "game/world/objects/collectables/truth_tablet.h"

#include "engine/ui/image.h"
#include "game/core/game_save.h"
#include "game/platform/achievement_control.h"
#include "game/story/dialogue/npc_character.h"
#include "game/weapons/inventory.h"

COMPONENT(TruthTablet, DropItem,
          FIELDS(isShard, maxFadeTime, pickupText, fader, fadeColor)
              CALLS(doFadeIn, doFadeOut, startExposition, updateDissolve, endAll))

static constexpr const char* shardCounter = "truth_shard";

void TruthTablet::onStart() {
    DropItem::onStart();
    if (!isShard || !pickupText || pickupText->speech_id.empty()) return;
    const int shards = GameSave::GetSaveData()->GetCountKey(shardCounter);
    logInfo("Shards: ", shards);
    constexpr std::array texts{"truth_shard_pickup1", "truth_shard_pickup2", "truth_shard_pickup3"};
    // The count picks the text by index: 0 shards so far gives the first, 2 the third. The clamp
    // keeps a higher count inside the array.
    pickupText->speech_id.front().id = texts[std::size_t(std::clamp(shards, 0, 2))];
}

/// Before it is read: whoever closes the game meanwhile has it all the same.
void TruthTablet::getPickedUp() {
    DropItem::getPickedUp();
    if (isShard)
        countShard();
    else
        GameSave::GetSaveData()->AddToCountKey("truth_tablet_count", 1);
}

void TruthTablet::countShard() const {
    constexpr int allShards = 3;
    const auto save = GameSave::GetSaveData();
    // Asked before the counter goes up, so a stored 2 means that this pickup is the third shard.
    if (save->GetCountKey(shardCounter) >= allShards - 1) completeTablet();
    save->AddToCountKey(shardCounter, 1);
    const int shards = save->GetCountKey(shardCounter);
    AchievementControl::SetStatValue("stat_owls", shards, allShards);
    if (shards >= allShards) AchievementControl::UnlockAchievement("ach_owls");
}

void TruthTablet::completeTablet() const {
    const auto save = GameSave::GetSaveData();
    save->AddToCountKey("truth_tablet_count", 1);
    if (Inventory::instance) Inventory::instance->AddItem("truthtablet_7", 1, true);
    save->SetKeyState("drop_truthtablet_7", true);
}

// --- The fader

void TruthTablet::doFadeIn(float seconds) {
    // The image clears as its alpha falls to 0. Should a fade out be pending too, onFrame finishes
    // this one first, and both use the time set last.
    fadeIn = true;
    fadeTime = seconds;
}

void TruthTablet::doFadeOut(float seconds) {
    fadeOut = true;
    fadeTime = seconds;
}

void TruthTablet::endAll() {
    ended = true;
    doFadeOut(maxFadeTime);
}

void TruthTablet::onFrame() {
    DropItem::onFrame();
    // Part of the whole fade that this frame covers: 0.02 s of a 2 s fade is 0.01 of alpha. A time
    // of zero or less completes it in one frame.
    const float share = fadeTime > 0 ? Clock::frameTime() / fadeTime : 1;
    if (fadeIn) {
        fadeColor.a = std::max(fadeColor.a - share, 0.0f);
        fadeIn = fadeColor.a > 0;
    } else if (fadeOut) {
        fadeColor.a = std::min(fadeColor.a + share, 1.0f);
        fadeOut = fadeColor.a < 1;
    }
    if (fader) fader->colour = fadeColor;
}
