#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GameSave;

/// A platform's own achievements.
class AchievementInterface {
public:
    virtual ~AchievementInterface() = default;
    virtual void SetStat(std::string_view id, int value, int maxValue) = 0;
    virtual void UnlockAchievement(std::string_view id) = 0;
    virtual void ResetAllStats() = 0;
    virtual void SyncAchievements() = 0;
};

class StubAchievementInterface : public AchievementInterface {
public:
    void SetStat(std::string_view, int, int) override {}
    void UnlockAchievement(std::string_view) override {}
    void ResetAllStats() override {}
    void SyncAchievements() override {}
};

/// What the player has achieved: a flag of the save record each, and told to the platform once in
/// a run.
class AchievementControl {
public:
    static const std::vector<std::string> achievementList;
    static inline std::vector<std::string> unlockedAchievements;  // told to the platform
    static inline std::unique_ptr<AchievementInterface> achievementInterface =
        std::make_unique<StubAchievementInterface>();

    static void UnlockAchievement(std::string_view id);
    static void SetStatValue(std::string_view id, int value, int maxValue);
    /// Tells the platform what was earned in this record, perhaps on another device.
    static void CheckAchievementsInSaveFile(const GameSave* save);
    static void ResetStats() { achievementInterface->ResetAllStats(); }

private:
    static void report(std::string_view id);
};
