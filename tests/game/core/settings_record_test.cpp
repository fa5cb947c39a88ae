/*
 * Checks how settings travel from a stored record into GameConfig and on to sound, screen and
 * picture. A test puts bytes into the CONFIG slot or changes settings through GameConfig, then
 * loads or applies them and reads the outcome back. ApplyConfig() reads the record by itself while
 * didLoad is false, and afterwards works with the settings in memory.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/render/screen_effects.h"
#include "game/core/game_config.h"
#include "game/input_camera/picture/postprocessing_control.h"
#include "game/input_camera/screen_shake.h"
#include "game/platform/halvane_plugin_manager.h"
#include "tests/game/core/memory_store.h"

namespace {

// GameConfig, the profile flag and the screen's size outlive a test, so the constructor puts them
// back to a known start. Several tests rely on the width of 1280 to show that the screen was left
// alone.
class SettingsRecord : public testing::Test {
protected:
    SettingsRecord() {
        GameConfig::gameConfig = {};
        GameConfig::didLoad = false;
        HalvanePluginManager::hasProfile = false;
        screen::setResolution(1280, 720, false);
    }

    TestWorld world;
    MemoryStore store;
};

}  // namespace

TEST_F(SettingsRecord, FirstRunHasDefaults) {
    world.make<PostprocessingControl>();
    GameConfig::Load();
    EXPECT_EQ(GameConfig::GetInt("music"), 5);
    EXPECT_EQ(GameConfig::GetInt("shake"), 3);
    EXPECT_TRUE(GameConfig::GetBool("vsync"));
    EXPECT_FALSE(GameConfig::GetBool("reflections"));
    EXPECT_EQ(GameConfig::GetScreenWidth(), 1280);

    world.add<Audio>(Audio::Output::silent);
    GameConfig::ApplyConfig();
    // A setting of 5 is the full strength: music at 5 arrives as 1, and a shake of 3 as 3 / 5 =
    // 0.6.
    EXPECT_EQ(audio::parameter("SettingsMusicVolume"), 1);
    EXPECT_FLOAT_EQ(ScreenShake::MasterShake, 0.6f);
    EXPECT_FALSE(GameConfig::CanRumble()) << "until the player switches it on";
}

TEST_F(SettingsRecord, ReadsARecordOfAnotherWriter) {
    store.slots["CONFIG"] = storedSample("config-ordinary.bin");
    GameConfig::Load();
    const GameConfig::Config& config = GameConfig::gameConfig;
    EXPECT_EQ(config.musicVolume, 3);
    EXPECT_EQ(config.resolution, (screen::Resolution{1280, 720, 60}));
    EXPECT_EQ(config.language, "German");
    EXPECT_FALSE(GameConfig::CanFlashFullscreen());
    EXPECT_TRUE(GameConfig::ShowBlood());
}

TEST_F(SettingsRecord, ThePictureIsAsThePlayerWantsIt) {
    auto& picture = world.make<PostprocessingControl>();
    picture.object().add<AntiAliasing>();
    picture.object().add<AmbientOcclusion>();
    for (const bool wanted : {false, true}) {
        GameConfig::gameConfig.aa = GameConfig::gameConfig.ao = wanted;
        GameConfig::Save();
        // Makes ApplyConfig() read the record that Save() has just written, so the value must
        // survive the store and not merely memory.
        GameConfig::didLoad = false;
        GameConfig::ApplyConfig();
        EXPECT_EQ(picture.GetAAState(), wanted);
        EXPECT_EQ(picture.GetAOState(), wanted);
    }
}

TEST_F(SettingsRecord, EveryChangeIsStored) {
    for (const char* id : {"aa", "ao", "dof", "grain", "fullscreen", "reflections", "vsync",
                           "chromatic", "xinput", "flashing", "flashingfx", "blood", "rumble"})
        for (const bool value : {true, false}) {
            // Both values are tried, so one of them differs from the default, whatever that is.
            GameConfig::SetBool(id, value);
            // With the copy in memory wiped, the value can come only from the record.
            GameConfig::gameConfig = {};
            GameConfig::Load();
            EXPECT_EQ(GameConfig::GetBool(id), value) << id;
        }
    GameConfig::SetInt("sfx", 2);
    GameConfig::Load();
    EXPECT_EQ(GameConfig::GetInt("sfx"), 2);

    // An unknown name still costs one write per call, but leaves nothing to read back: numbers
    // give 0 and switches false.
    const int saves = store.saves;
    GameConfig::SetInt("unknown", 1);
    GameConfig::SetBool("unknown", true);
    EXPECT_EQ(store.saves, saves + 2);
    EXPECT_EQ(GameConfig::GetInt("unknown"), 0);
    EXPECT_FALSE(GameConfig::GetBool("unknown"));
}

TEST_F(SettingsRecord, UnreadableSettingsAreThoseOfAFirstRun) {
    // The bytes of a saved game are no settings. Defaults take their place, and a file beside the
    // slot shows that the record was put aside.
    store.slots["CONFIG"] = storedSample("save-ordinary.bin");
    GameConfig::Load();
    EXPECT_EQ(GameConfig::GetInt("music"), 5);
    EXPECT_TRUE(std::filesystem::exists(store.folder.path / "slots" / "CONFIG.unreadable1"));
}

TEST_F(SettingsRecord, ADamagedRecordNeitherDeafensNorAsksForAnEndlessPicture) {
    world.make<PostprocessingControl>();
    constexpr int any = std::numeric_limits<int>::max();
    GameConfig::Config damaged;
    // Values beyond the range are drawn to its nearer end: music to 5, the shake to 5 / 5 = 1, sfx
    // to 0. Negating the largest int can't overflow, as the smallest lies one further down.
    damaged.musicVolume = damaged.shakePower = any;
    damaged.sfxVolume = -any;
    damaged.resolution = {any, 720, 60};
    store.slots["CONFIG"] = damaged.ToBytes();
    GameConfig::ApplyConfig();
    EXPECT_EQ(GameConfig::GetInt("music"), 5);
    EXPECT_EQ(GameConfig::GetInt("sfx"), 0);
    EXPECT_EQ(GameConfig::GetShakePower(), 1);
    EXPECT_EQ(screen::width(), 1280);
}

TEST_F(SettingsRecord, FollowsTheProfilesLanguageUntilThePlayerChooses) {
    world.make<PostprocessingControl>();
    store.slots["CONFIG"] = storedSample("config-ordinary.bin");
    HalvanePluginManager::hasProfile = true;
    HalvanePluginManager::profileLanguage = "French";
    GameConfig::ApplyConfig();
    EXPECT_EQ(GameConfig::gameConfig.language, "German");
    // The sample's German counts as the player's choice and beats the profile. Once that mark is
    // gone, the second ApplyConfig() takes French; it doesn't read the record again, which would
    // bring the mark back.
    GameConfig::gameConfig.languageChoiceMade = false;
    GameConfig::ApplyConfig();
    EXPECT_EQ(GameConfig::gameConfig.language, "French");
}

TEST_F(SettingsRecord, LeavesTheScreenAloneWithoutAResolution) {
    world.make<PostprocessingControl>();
    // A size of zero is logged and passed over.
    GameConfig::SetResolution({0, 0, 0});
    GameConfig::ApplyConfig();
    EXPECT_TRUE(world.log.has("Tried to set res 0!!!"));
    EXPECT_EQ(screen::width(), 1280);
}
