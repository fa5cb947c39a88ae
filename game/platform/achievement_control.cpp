/*
 * Records achievements in the current save and passes them on to the platform's achievement
 * interface. An unlock during play and the scan of a whole record both go through report, which
 * drops ids already in unlockedAchievements; SyncAchievements comes after the reports.
 */
#include "game/platform/achievement_control.h"

#include "game/core/game_save.h"

const std::vector<std::string> AchievementControl::achievementList{
    "ach_game",       "ach_umbrella", "ach_king",  "ach_hotpot",  "ach_fire",
    "ach_bomb",       "ach_hook",     "ach_arrow", "ach_tune",    "ach_clever",
    "ach_specialist", "ach_spend",    "ach_shiny", "ach_weapons", "ach_shrines",
    "ach_jeff",       "ach_plants",   "ach_conga", "ach_pothead", "ach_chore",
    "ach_soup",       "ach_tsa",      "ach_crows", "ach_owls",    "ach_truth"};

void AchievementControl::UnlockAchievement(std::string_view id) {
    logInfo("Achievement Unlock: ", id);
    // With no current save the flag isn't kept, but the platform is still told.
    if (GameSave::currentSave) GameSave::currentSave->SetKeyState(id, true, false);
    report(id);
    achievementInterface->SyncAchievements();
}

void AchievementControl::SetStatValue(std::string_view id, int value, int maxValue) {
    if (GameSave::currentSave) GameSave::currentSave->SetCountKey(id, value);
    achievementInterface->SetStat(id, value, maxValue);
}

void AchievementControl::CheckAchievementsInSaveFile(const GameSave* save) {
    if (!save) return;
    // Only ids in achievementList are looked up, so an achievement left out of it is never
    // reported from a record.
    for (const std::string& id : achievementList)
        if (save->IsKeyUnlocked(id)) report(id);
    achievementInterface->SyncAchievements();
}

void AchievementControl::report(std::string_view id) {
    if (std::find(unlockedAchievements.begin(), unlockedAchievements.end(), id) !=
        unlockedAchievements.end())
        return;
    // Stores its own string, because the view may not outlive the call.
    unlockedAchievements.emplace_back(id);
    achievementInterface->UnlockAchievement(id);
}
