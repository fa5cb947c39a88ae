#pragma once
#include <span>

#include "engine/engine.h"
#include "engine/render/screen.h"

/// The player's settings. Every change is stored at once.
class GameConfig {
public:
    /// As it is stored. These defaults hold before anything was read.
    struct Config {
        int musicVolume = 0;  // of 5, like the next two
        int sfxVolume = 0;
        int shakePower = 0;
        screen::Resolution resolution{0, 0, 0};
        bool fullscreen = false;
        bool ao = false;
        bool aa = false;
        bool dof = false;
        bool grain = false;
        bool reflections = false;
        std::string language;  // a name as DialogueManager knows it
        bool vsync = false;
        bool chromatic = true;
        bool uinput = false;
        bool flashing = true;    // of characters that are hit
        bool flashingfx = true;  // of the full screen
        bool blood = true;
        bool rumbleFlag = true;
        std::string timeStamp;
        std::string deviceModel;
        bool languageChoiceMade = false;
        bool ftueComplete = false;

        void Print() const;

        std::vector<std::uint8_t> ToBytes() const;
        /// Throws RecordError when they hold anything else.
        static Config FromBytes(std::span<const std::uint8_t> bytes);
    };

    static Config gameConfig;
    static inline bool didLoad = false;
    /// By ApplyConfig: the cameras take their part.
    static inline Event<> applied;

    /// Without stored settings: those of a first run.
    static void Load();
    static void Save();
    /// Makes the settings felt: picture, sound, controls, language.
    static void ApplyConfig();

    // By the ids that the menus use: "music", "sfx", "shake"; "aa", "ao", "dof", "grain",
    // "fullscreen", "reflections", "vsync", "chromatic", "xinput", "flashing", "flashingfx",
    // "blood", "rumble".
    static void SetInt(std::string_view id, int value);
    static int GetInt(std::string_view id);
    static void SetBool(std::string_view id, bool value);
    static bool GetBool(std::string_view id);

    static void SetResolution(const screen::Resolution& res);
    static int GetScreenWidth();
    static int GetScreenHeight();
    static int GetScreenRefreshRate();
    /// The caller saves.
    static void SetLanguage(std::string_view lang);

    /// Of the screen, 0 to 1.
    static float GetShakePower();
    static bool ShowBlood() { return gameConfig.blood; }
    static bool CanFlashEnemies() { return gameConfig.flashing; }
    static bool CanFlashFullscreen() { return gameConfig.flashingfx; }
    static bool CanRumble() { return gameConfig.rumbleFlag; }
    static bool GetChromatic() { return gameConfig.chromatic; }

private:
    static void populateDefaultValues();
    static void keepWithinBounds();
};
