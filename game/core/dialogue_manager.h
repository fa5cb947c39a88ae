#pragma once
#include <array>
#include <optional>
#include <unordered_map>

#include "engine/engine.h"
#include "engine/ui/font.h"
#include "game/core/languages.h"

/// Every text that the game shows, by its id and in the player's language.
///
/// The table is a text file: records that end at an "@", fields that end at a ",". The first
/// record is a header; in the others the id comes first, then one field for each language. A field
/// in double quotes may hold commas; its line ends separate the lines of a speech.
class DialogueManager : public Component {
public:
    using Language = ::Language;

    struct SpeechBlock {
        std::vector<std::string> lines;
        void Print() const;  // to the log
    };
    struct SpeechData {
        std::array<std::optional<SpeechBlock>, languageCount> block;
    };
    using Fonts = std::vector<Font>;  // one a language; where it has none, the first

    static inline Ref<DialogueManager> instance;

    std::string csvFile;  // assets/text/NAME.csv
    Language currentLanguage = Language::English;
    Fonts fonts, bossFonts, buttonPromptFonts, dialogueFonts, areaNameFonts, dialogueNPCNameFonts;
    std::unordered_map<std::string, SpeechData> speechChains;
    std::u32string uniqueChars;  // that doUniqueCharacterChecks has met

    /// The lines in the current language; none when the table doesn't have them.
    static const std::vector<std::string>* GetLines(const std::string& id);
    static Language GetCurrentLanguage();
    /// "Leertaste" for the key "Space". Empty where players of the language call it by its name.
    static std::string NameOfKey(const std::string& key);
    /// "0.35" or "0,35", as the current language has it.
    static std::string Decimal(float number);
    /// One of the first six languages.
    static bool IsLatin();

    static Font GetCurrentFont() { return fontOf(&DialogueManager::fonts); }
    static Font GetCurrentBossFont();
    static Font GetCurrentButtonPromptFont() { return fontOf(&DialogueManager::buttonPromptFonts); }
    static Font GetCurrentDialogueFont() { return fontOf(&DialogueManager::dialogueFonts); }
    static Font GetCurrentAreaNameFont() { return fontOf(&DialogueManager::areaNameFonts); }
    static Font GetCurrentDialogueNPCNameFont() {
        return fontOf(&DialogueManager::dialogueNPCNameFonts);
    }

    /// With `save` the settings and the service learn of it, too.
    static void SetLanguage(Language lang, bool save);
    static void SetLanguage(std::string_view name);
    /// An empty name is the language of the player's profile, an unknown one English.
    static Language GetLanguageFromString(std::string_view name);
    static const char* NameOf(Language lang);
    static void SetHalvaneLocale(Language lang);

    /// The fields of one record. What no separator ends is no field.
    static std::vector<std::string> splitText(std::string_view text, char separator);
    void SplitCSV(std::string_view text);
    static std::vector<std::string> parseSpeechLines(std::string_view text);

    // --- For the developer's console
    /// Every text in the first two languages, to the log.
    void debugOutputDictionaryData() const;
    /// Collects the letters that the last four languages need.
    void doUniqueCharacterChecks(int langId, const std::vector<std::string>& lines);

    void onCreate() override;

private:
    static Font fontOf(Fonts DialogueManager::*kind);
    void addRecord(std::string_view record);
};

/// Texts that are written in the code; none is translated.
class Localization {
public:
    static std::string Translate(std::string text) { return text; }
};
