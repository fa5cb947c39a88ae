/*
 * Awards the achievement named by its id when told to; an empty id awards nothing.
 */
#include "game/story/cutscenes/cutscene_achievement.h"

#include "game/platform/achievement_control.h"

COMPONENT(CutsceneAchievement, Component, FIELDS(achievementId) CALLS(Unlock))

void CutsceneAchievement::Unlock() const {
    if (!achievementId.empty()) AchievementControl::UnlockAchievement(achievementId);
}
