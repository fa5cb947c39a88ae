/*
 * Turns a CSV text table into speeches by id and language, and hands out lines, key names,
 * decimals and fonts for the current language. onCreate reads the file, SplitCSV cuts it into
 * records and addRecord puts the usable ones into speechChains. The static lookups go through the
 * instance, so before a manager exists they answer with null, an empty font or English.
 * SetLanguage switches texts, fonts and glyphs together.
 */
#include "game/core/dialogue_manager.h"

#include <map>

#include "engine/core/assets.h"
#include "engine/core/characters.h"
#include "game/core/game_config.h"
#include "game/platform/halvane_plugin_manager.h"

COMPONENT(DialogueManager, Component,
          FIELDS(csvFile, currentLanguage, fonts, bossFonts, buttonPromptFonts, dialogueFonts,
                 areaNameFonts, dialogueNPCNameFonts))

namespace {

// A record begins right after the "@", so a line break there ends up in the id: "\r\nintro"
// becomes "intro". Line ends alone give an empty view, which addRecord drops.
std::string_view trimLineEnds(std::string_view text) {
    constexpr const char* lineEnds = "\r\n";
    const std::size_t first = text.find_first_not_of(lineEnds);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(lineEnds) - first + 1);
}

}  // namespace

// --- The table

void DialogueManager::onCreate() {
    instance = this;
    if (csvFile.empty()) return;
    const auto content = assets::read(assets::find("text", csvFile, ".csv"));
    if (content)
        SplitCSV(*content);
    else
        logError(object().path(), ": there is no text table called \"", csvFile, '"');
}

void DialogueManager::SplitCSV(std::string_view text) {
    // Starting at the first "@" skips the header. The last piece runs to the end of the text, as
    // substr cuts the oversized count; mere line ends there hold no separator, so addRecord drops
    // them.
    for (std::size_t end = text.find('@'); end != text.npos;) {
        const std::size_t from = end + 1;
        end = text.find('@', from);
        addRecord(text.substr(from, end - from));
    }
}

void DialogueManager::addRecord(std::string_view record) {
    const std::vector<std::string> fields = splitText(record, ',');
    const std::string id(fields.size() < 2 ? "" : trimLineEnds(fields[0]));
    if (id.empty()) return;
    // The first record with an id wins; a later one is logged and left out.
    if (speechChains.contains(id)) return logError("Duplicate Text ID: ", id);
    SpeechData& data = speechChains[id];
    // Field 1 goes to block 0, field 2 to block 1 and so on. A short record leaves the remaining
    // blocks unset, and GetLines then answers null for them.
    for (std::size_t k = 1; k < fields.size() && k <= languageCount; ++k)
        data.block[k - 1] = SpeechBlock{parseSpeechLines(fields[k])};
}

// Quotes only switch the mode and are never copied. Split at commas, a,"b,c", gives the fields a
// and b,c while a,b gives only a, so the last field needs its comma too.
std::vector<std::string> DialogueManager::splitText(std::string_view text, char separator) {
    std::vector<std::string> fields;
    std::string field;
    bool quoted = false;
    for (const char c : text) {
        if (c == '"') {
            quoted = !quoted;
        } else if (quoted || c != separator) {
            field += c;
        } else {
            fields.push_back(std::exchange(field, {}));
        }
    }
    return fields;
}

std::vector<std::string> DialogueManager::parseSpeechLines(std::string_view text) {
    std::vector<std::string> lines;
    for (std::size_t from = 0;;) {
        const std::size_t end = text.find('\n', from);
        // On the last line, substr shortens the count to what is left. Empty text still gives one
        // empty line.
        lines.emplace_back(text.substr(from, end - from));
        if (end == text.npos) return lines;
        from = end + 1;
    }
}

const std::vector<std::string>* DialogueManager::GetLines(const std::string& id) {
    if (!instance) return nullptr;
    const auto found = instance->speechChains.find(id);
    if (found == instance->speechChains.end()) return nullptr;
    // The pointer leads into speechChains, so it holds only as long as that entry does.
    const auto& block = found->second.block[std::size_t(instance->currentLanguage)];
    return block ? &block->lines : nullptr;
}

// --- For the developer

void DialogueManager::SpeechBlock::Print() const {
    for (const std::string& line : lines) logInfo(line);
}

void DialogueManager::debugOutputDictionaryData() const {
    logInfo("PRINT DICTIONARY:- ");
    for (const auto& [id, speech] : std::map(speechChains.begin(), speechChains.end())) {
        logInfo("ID: ", id);
        for (std::size_t language = 0; language < 2; ++language)
            if (speech.block[language]) speech.block[language]->Print();
    }
}

void DialogueManager::doUniqueCharacterChecks(int langId, const std::vector<std::string>& lines) {
    if (langId < int(Language::Italian) || langId > int(Language::SpanishLatAm)) return;
    for (const std::string& line : lines)
        for (std::size_t at = 0; at < line.size();) {
            const char32_t character = characters::next(line, at);
            if (uniqueChars.find(character) == uniqueChars.npos) uniqueChars += character;
        }
}

// --- Language

DialogueManager::Language DialogueManager::GetCurrentLanguage() {
    return instance ? instance->currentLanguage : Language::English;
}

std::string DialogueManager::NameOfKey(const std::string& key) {
    const std::vector<std::string>* lines = GetLines("key_" + key);
    // An entry equal to the key itself counts as no name and gives an empty string, just as a
    // missing one does.
    return lines && !lines->empty() && lines->front() != key ? lines->front() : "";
}

std::string DialogueManager::Decimal(float number) {
    char digits[32];
    std::snprintf(digits, sizeof digits, "%.7g", double(number));  // 12.3 and not 12.300001
    std::string text = digits;
    std::replace(text.begin(), text.end(), '.', factsOf(GetCurrentLanguage()).decimalSign);
    return text;
}

bool DialogueManager::IsLatin() { return GetCurrentLanguage() < Language::Russian; }

const char* DialogueManager::NameOf(Language lang) { return factsOf(lang).name; }

void DialogueManager::SetLanguage(Language lang, bool save) {
    logInfo("SET LANG: ", NameOf(lang));
    // Has to come before GetCurrentFont, which picks the font by currentLanguage.
    if (instance) instance->currentLanguage = lang;
    GlyphSheet::translated = &NameOfKey;
    GlyphSheet::letters = GetCurrentFont();
    GlyphSheet::language = int(lang);
    if (!save) return;
    // This changes the setting in memory; the caller still has to call GameConfig::Save.
    GameConfig::SetLanguage(NameOf(lang));
    SetHalvaneLocale(lang);
}

void DialogueManager::SetLanguage(std::string_view name) {
    logInfo("Load Language: ", name);
    SetLanguage(GetLanguageFromString(name), false);
}

DialogueManager::Language DialogueManager::GetLanguageFromString(std::string_view name) {
    if (name.empty()) name = HalvanePluginManager::profileLanguage;
    for (std::size_t i = 0; i < languageCount; ++i)
        if (name == NameOf(Language(i))) return Language(i);
    return Language::English;
}

void DialogueManager::SetHalvaneLocale(Language lang) {
    const LanguageFacts& facts = factsOf(lang);
    const Halvane::HalvaneSdk::Locale locale{facts.serviceLanguage, facts.serviceCountry, {}};
    try {
        Halvane::HalvaneSdk::SetLocale(locale);
    } catch (const std::exception& failure) {  // the player's choice still has to be stored
        return logError("The service keeps its old language: ", failure.what());
    }
    logInfo("[BRQX] [Halvane] Set UI Locale to ", locale.language, " ", locale.country);
}

// --- Fonts

Font DialogueManager::fontOf(Fonts DialogueManager::*kind) {
    // Without a manager or with an empty list the font is an empty one; a language past the end of
    // the list gets the first.
    const auto index = std::size_t(GetCurrentLanguage());
    if (!instance || ((*instance).*kind).empty()) return {};
    const Fonts& all = (*instance).*kind;
    return index < all.size() ? all[index] : all.front();
}

Font DialogueManager::GetCurrentBossFont() {
    const Font font = fontOf(&DialogueManager::bossFonts);
    return font ? font : GetCurrentFont();
}
