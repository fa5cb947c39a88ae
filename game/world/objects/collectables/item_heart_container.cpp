/*
 * Takes the player through the gift of a shard and books it in the save at the end. The trigger
 * works out which quarter this is, picks the matching words and pauses the player; the scene then
 * shows the item and starts the speech. Flashing or finishing leads to one shared ending, which
 * writes the counts, grants the reward of a whole container, unlocks the key and gives control
 * back. Until that ending nothing is saved.
 */
#include "game/world/objects/collectables/item_heart_container.h"

#include "game/actors/player_global.h"
#include "game/core/base_key.h"
#include "game/core/game_save.h"
#include "game/core/screen_fade.h"
#include "game/core/sound_engine.h"
#include "game/platform/achievement_control.h"
#include "game/story/dialogue/npc_character.h"
#include "game/ui/hud/ui_energy_bar.h"
#include "game/weapons/powers/ui_arrow_charge_bar.h"
#include "game/weapons/weapon_switcher.h"

COMPONENT(Item_HeartContainer, ButtonTarget,
          FIELDS(unlockId, shard_id, speech, uiItem3D, worldItem, uiShards, flashColor, flashTime,
                 giveHp, giveArrow) CALLS(StartPreCutscene, StartMainCutscene, Flash, Finished))

static constexpr int shardsOfAll = 4;  // in a whole container

void Item_HeartContainer::onStart() {
    need(*this, theKey, speech);
    if (theKey->IsUnlocked() && uiItem3D) uiItem3D->destroy();
}

void Item_HeartContainer::Trigger() {
    ButtonTarget::Trigger();
    std::string text = shard_id;
    // With "heart_shard" as id and two shards held, the words are "heart_shard_3". Without
    // quarters the id alone is used.
    if (!uiShards.empty()) {
        countShard();
        text += "_" + std::to_string(shardCount);
    }
    if (speech) {
        NPCCharacter::SpeechKey words;
        words.id = text;
        speech->speech_id = {words};
    }
    if (PlayerGlobal::instance) PlayerGlobal::instance->PauseInput_Cutscene(*this);
}

void Item_HeartContainer::countShard() {
    shardCount = GameSave::GetSaveData()->GetCountKey(shard_id);
    // A count that has no quarter left starts a new container; this also keeps the loop below
    // inside the list. A stored 2 lights quarters 0 to 2 and makes this the third.
    if (shardCount >= int(uiShards.size())) shardCount = 0;
    // Those before it are in their places, too.
    for (int i = 0; i <= shardCount; ++i)
        if (SceneObject* shard = uiShards[std::size_t(i)].get()) shard->setOn(true);
    ++shardCount;
}

/// Only when it is his: who quits before that finds it here again.
void Item_HeartContainer::countAll() const {
    constexpr int allShards = 16;
    const auto save = GameSave::GetSaveData();
    // The total for each kind goes up for good, unlike the shard count, which falls back to 0 with
    // each whole container.
    save->AddToCountKey(shard_id + "_total", 1);
    const int total =
        save->GetCountKey("heart_shard_total") + save->GetCountKey("arrow_shard_total");
    AchievementControl::SetStatValue("stat_shrines", total, allShards);
    if (total >= allShards) AchievementControl::UnlockAchievement("ach_shrines");
}

// --- Its scene

void Item_HeartContainer::StartMainCutscene() {
    if (uiItem3D) uiItem3D->setOn(true);
    if (worldItem) worldItem->setOn(false);
    if (PlayerGlobal::instance) PlayerGlobal::instance->SetAnimBool("get_item", true);
    speech->Trigger();
}

void Item_HeartContainer::Flash() {
    if (ScreenFade::instance) {
        ScreenFade::instance->fadeColor = flashColor;
        ScreenFade::instance->FadeIn(flashTime, true);
    }
    SoundEngine::Event("HealthPlantUse", &object());
    SpeechComplete();
}

void Item_HeartContainer::Finished() {
    finished = true;
    SpeechComplete();
}

/// Once, though a scene may both flash and finish.
void Item_HeartContainer::SpeechComplete() {
    // The flag is set by the first call, so a second one can't count or reward the same shard
    // again.
    if (std::exchange(completed, true)) return;
    if (uiItem3D) uiItem3D->destroy();
    object().destroy();
    if (!uiShards.empty()) countAll();
    const auto save = GameSave::GetSaveData();
    // The fourth shard resets the count before it is saved below, so the next shrine starts a new
    // container.
    if (shardCount >= shardsOfAll) {
        shardCount = 0;
        save->AddToCountKey(shard_id + "_complete", 1);
        giveExtraStats();
    }
    logInfo("Saving...: ", shardCount);
    save->SetCountKey(shard_id, shardCount);
    save->AddToCountKey("shrine_count", 1);
    theKey->Unlock();
    PlayerGlobal* player = PlayerGlobal::instance.get();
    // Everything for the save is done by now, so it doesn't depend on a player being there.
    if (!player) return;
    player->SetAnimBool("get_item", false);
    // Lifts the pause from the trigger and must name the same object.
    player->UnPauseInput_Cutscene(*this);
}

void Item_HeartContainer::giveExtraStats() {
    const auto save = GameSave::GetSaveData();
    // One more than the present maximum, and only if the bar exists.
    if (UIHealthEnergyBar* bar = UIHealthEnergyBar::instance.get(); giveHp && bar)
        bar->SetPermanentHP(float(bar->GetMaxHealth() + 1));
    if (giveArrow) {
        logInfo("GIVE ARROW CHARGE");
        // The new charge is stored before the weapons and the bar are told to update.
        save->AddToCountKey("extra_arrow_charges", 1);
        if (WeaponSwitcher::instance) WeaponSwitcher::instance->Refresh();
        if (UIArrowChargeBar::instance) UIArrowChargeBar::instance->SetMaxChargeDelayed();
    }
    if (!unlockId.empty()) save->SetKeyState(unlockId, true);
}
