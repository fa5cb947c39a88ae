/*
 * Keeps the player's settings in one static record, moves it to and from the save slot and applies
 * it to the game. Load fills it from the slot or with first-run values; ApplyConfig loads when
 * needed and then sets up screen, cameras, sound and language. The setters by id find their field
 * through numberOf or flagOf and store the whole record at once. SetLanguage leaves the storing to
 * its caller.
 */
#include "game/core/game_config.h"

#include "engine/render/screen_effects.h"
#include "game/core/dialogue_manager.h"
#include "game/core/platform_save_game.h"
#include "game/core/sound_engine.h"
#include "game/core/stored_records.h"
#include "game/platform/halvane_plugin_manager.h"

STORED_RECORD(screen::Resolution, "Resolution", width, height, refreshRate)
STORED_RECORD(GameConfig::Config, "GameConfig+Config", musicVolume, sfxVolume, shakePower,
              resolution, fullscreen, ao, aa, dof, grain, reflections, language, vsync, chromatic,
              uinput, flashing, flashingfx, blood, rumbleFlag, timeStamp, deviceModel,
              languageChoiceMade, ftueComplete)

namespace {

constexpr const char* slot = "CONFIG";
constexpr int fullVolume = 5;

// Gives a pointer to the member, so SetInt and GetInt share one table of ids. For an unknown id it
// is null: GetInt then answers 0, and SetInt changes nothing but still saves.
int GameConfig::Config::*numberOf(std::string_view id) {
    using Config = GameConfig::Config;
    if (id == "music") return &Config::musicVolume;
    if (id == "sfx") return &Config::sfxVolume;
    if (id == "shake") return &Config::shakePower;
    return nullptr;
}

bool GameConfig::Config::*flagOf(std::string_view id) {
    using Config = GameConfig::Config;
    static const std::unordered_map<std::string_view, bool Config::*> flags = {
        {"aa", &Config::aa},
        {"ao", &Config::ao},
        {"dof", &Config::dof},
        {"grain", &Config::grain},
        {"fullscreen", &Config::fullscreen},
        {"reflections", &Config::reflections},
        {"vsync", &Config::vsync},
        {"chromatic", &Config::chromatic},
        {"xinput", &Config::uinput},
        {"flashing", &Config::flashing},
        {"flashingfx", &Config::flashingfx},
        {"blood", &Config::blood},
        {"rumble", &Config::rumbleFlag},
    };
    const auto flag = flags.find(id);
    return flag == flags.end() ? nullptr : flag->second;
}

/// "xinput" is stored as its opposite.
bool isStoredInverted(std::string_view id) { return id == "xinput"; }

}  // namespace

std::vector<std::uint8_t> GameConfig::Config::ToBytes() const {
    return stored_records::codec.write(*this);
}

GameConfig::Config GameConfig::Config::FromBytes(std::span<const std::uint8_t> bytes) {
    return stored_records::codec.read<Config>(bytes);
}

GameConfig::Config GameConfig::gameConfig;

// --- Storing

void GameConfig::Load() {
    logInfo("[BRQX] CONFIG LOAD: Attempting ", slot);
    bool found = false;
    if (PlatformSaveGame::Exists(slot)) {
        logInfo("[BRQX] CONFIG LOAD: PlatformSaveGame Exists.");
        // A read without an answer becomes empty bytes and goes through FromBytes like other
        // content.
        const Bytes bytes = PlatformSaveGame::ReadAllBytes(slot).value_or(Bytes());
        try {
            // FromBytes throws before the assignment, so a record that can't be read leaves
            // gameConfig as it was. The bounds come next, before the numbers are used.
            gameConfig = Config::FromBytes(bytes);
            keepWithinBounds();
            logInfo("[BRQX] CONFIG LOAD: Found File Binary");
            found = true;
        } catch (const RecordError& error) {
            logError("[BRQX] CONFIG LOAD: can't be read: ", error.what());
            // Set aside now, because the next Save writes to the same slot.
            stored_records::keepUnreadable(slot, bytes);
        }
    }
    if (!found) {
        populateDefaultValues();
        logInfo("[BRQX] CONFIG LOAD: not found: ", slot, " - Populating with default values.");
    }
    gameConfig.Print();
    // Set after defaults too, so GetBool and ApplyConfig don't try the slot again.
    didLoad = true;
}

/// A damaged record may hold any number: one would deafen the player, another no machine can draw.
void GameConfig::keepWithinBounds() {
    constexpr int longestSide = 8192;
    Config& config = gameConfig;
    // Levels run from 0 to 5: a stored 900 becomes 5, and -3 becomes 0.
    for (int* level : {&config.musicVolume, &config.sfxVolume, &config.shakePower})
        *level = std::clamp(*level, 0, fullVolume);
    // Only sizes that are too big are replaced here; ApplyConfig passes over those under 2.
    if (std::max(config.resolution.width, config.resolution.height) > longestSide)
        config.resolution = screen::resolution();
}

/// What a first run starts with. What isn't named here keeps its value.
void GameConfig::populateDefaultValues() {
    // Each of the three is null when the world has no such component. Then aa and ao start as true
    // and dof as false.
    const auto* smoothing = world().first<AntiAliasing>();
    const auto* corners = world().first<AmbientOcclusion>();
    const auto* focus = world().first<DepthOfField>();
    Config& config = gameConfig;
    config.resolution = screen::resolution();
    config.fullscreen = screen::isFullScreen();
    // As the picture has them now; cameras that are still to come have the first two.
    config.aa = !smoothing || smoothing->mode != AntiAliasing::Mode::none;
    config.ao = !corners || corners->isEnabled();
    config.dof = focus && focus->inUse;
    config.uinput = false;
    config.reflections = false;
    config.vsync = true;
    config.chromatic = true;
    config.musicVolume = fullVolume;
    config.sfxVolume = fullVolume;
    config.shakePower = 3;
    config.flashing = config.flashingfx = config.blood = config.rumbleFlag = true;
    config.languageChoiceMade = false;
}

void GameConfig::Save() {
    logInfo("[BRQX] CONFIG SAVE: Attempting ", slot);
    // Both go into the record before ToBytes, so that the stored bytes carry them.
    gameConfig.timeStamp = stored_records::timeStamp();
    gameConfig.deviceModel = stored_records::deviceModel();
    PlatformSaveGame::Save(gameConfig.ToBytes(), slot);
    logInfo("[BRQX] CONFIG SAVE: Finished save attempt on ", slot);
}

// --- Applying

void GameConfig::ApplyConfig() {
    if (!didLoad) Load();
    // Without a listener nothing is applied, neither picture nor sound nor language. The settings
    // are loaded all the same, and a later call does the rest.
    if (applied.empty()) return logInfo("Config not loaded (lang)");  // there is no camera yet

    const Config& config = gameConfig;
    const screen::Resolution& size = config.resolution;
    // A record that was never given a size holds 0 x 0; the screen then isn't told to change its
    // size.
    if (size.width < 2 || size.height < 2)
        logInfo("Tried to set res 0!!!");
    else
        screen::setResolution(size.width, size.height, config.fullscreen, size.refreshRate);
    screen::setVsync(config.vsync);

    applied();
    // The cast comes before the division, which would otherwise drop the fraction: level 3 of 5
    // gives 0.6.
    SoundEngine::SetFloat("SettingsMusicVolume", float(config.musicVolume) / fullVolume);
    SoundEngine::SetFloat("SettingsSfxVolume", float(config.sfxVolume) / fullVolume);

    // Until the player has chosen, the profile's language replaces the stored one at each call.
    // The local config refers to gameConfig, so the log and SetLanguage below see the new name.
    if (HalvanePluginManager::hasProfile && !config.languageChoiceMade) {
        gameConfig.language = HalvanePluginManager::profileLanguage;
        logInfo("[BRQX] [Halvane] User hasn't made a language choice. Using halvane language ",
                HalvanePluginManager::profileLanguage, " and now gameConfig language is ",
                config.language);
    }
    DialogueManager::SetLanguage(config.language);
    // Pads stay still after a start, until the player switches them on again.
    gameConfig.rumbleFlag = false;
}

// --- Single settings

void GameConfig::SetInt(std::string_view id, int value) {
    if (const auto number = numberOf(id)) gameConfig.*number = value;
    Save();
}

int GameConfig::GetInt(std::string_view id) {
    const auto number = numberOf(id);
    return number ? gameConfig.*number : 0;
}

float GameConfig::GetShakePower() {
    constexpr float strongest = 5;
    // Level 3, the first-run value, gives 0.6.
    return float(gameConfig.shakePower) / strongest;
}

void GameConfig::SetBool(std::string_view id, bool value) {
    // For other ids the comparison with false leaves the value as it is. For "xinput" it turns it
    // round: true is stored in uinput as false, and GetBool compares the same way to get true
    // back.
    if (const auto flag = flagOf(id)) gameConfig.*flag = value != isStoredInverted(id);
    Save();
}

bool GameConfig::GetBool(std::string_view id) {
    // The settings may not be there yet when a flag is asked for, so they are loaded on demand. An
    // unknown id answers false.
    if (!didLoad) Load();
    const auto flag = flagOf(id);
    return flag && gameConfig.*flag != isStoredInverted(id);
}

void GameConfig::SetResolution(const screen::Resolution& res) {
    logInfo("Saving resolution: ", res.width, " x ", res.height);
    gameConfig.resolution = res;
    Save();
}

int GameConfig::GetScreenWidth() {
    // Before a load the record may still hold 0, so the screen is asked instead.
    return didLoad ? gameConfig.resolution.width : screen::resolution().width;
}
int GameConfig::GetScreenHeight() {
    return didLoad ? gameConfig.resolution.height : screen::resolution().height;
}
int GameConfig::GetScreenRefreshRate() {
    return didLoad ? gameConfig.resolution.refreshRate : screen::resolution().refreshRate;
}

void GameConfig::SetLanguage(std::string_view lang) {
    logInfo("Saving Language: ", lang);
    gameConfig.language = lang;
}

void GameConfig::Config::Print() const {
    logInfo("CONFIG: music volume", musicVolume);
    logInfo("CONFIG: sfx volume", sfxVolume);
    logInfo("CONFIG: shakePower", shakePower);
    logInfo("CONFIG: resolution", resolution.width, " x ", resolution.height, " @ ",
            resolution.refreshRate, "Hz");
    logInfo("CONFIG: fullscreen", fullscreen);
    logInfo("CONFIG: ao", ao);
    logInfo("CONFIG: aa", aa);
    logInfo("CONFIG: dof", dof);
    logInfo("CONFIG: grain", grain);
    logInfo("CONFIG: language", language);
    logInfo("CONFIG: language choicee made", languageChoiceMade);
    // The second value is the screen's own full-screen state, not the stored one.
    logInfo("CONFIG: vsync", vsync, " ", screen::isFullScreen());
    logInfo("CONFIG: UInput", uinput);
}
