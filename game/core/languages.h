#pragma once
#include <array>

#include "engine/core/field.h"

/// The languages of the game, in the order of the columns of assets/text/dialogue.csv. docs/menus.md
/// says what else a new one needs.
enum class Language {
    English,
    EnglishAsia,
    French,
    German,
    Spanish,
    Portuguese,
    Russian,
    Japanese,
    Korean,
    Chinese,
    Chinese_Simplified,
    Italian,
    Turkish,
    Polish,
    SpanishLatAm,
    NoOfLanguages
};
inline constexpr std::size_t languageCount = std::size_t(Language::NoOfLanguages);

struct LanguageFacts {
    const char* name;  // in settings and scenes
    /// Of a player's profile who begins with this language; may be none.
    const char* profileCode;
    /// What the games service is told to speak.
    const char *serviceLanguage, *serviceCountry;
    const char* culture;  // whose dates and times it has
    char decimalSign;
    const char* dateAndTime;  // for strftime; "%p" is one of the next two
    const char* morning = "AM";
    const char* afternoon = "PM";
};

inline constexpr std::array<LanguageFacts, languageCount> languages{{
    {"English", "en", "en", "US", "en-US", '.', "%-m/%-d/%Y %-I:%M:%S %p"},
    {"EnglishAsia", "", "en", "US", "en-US", '.', "%-m/%-d/%Y %-I:%M:%S %p"},
    {"French", "fr", "fr", "FR", "fr-FR", ',', "%d/%m/%Y %H:%M:%S"},
    {"German", "de", "de", "DE", "de-DE", ',', "%d.%m.%Y %H:%M:%S"},
    {"Spanish", "es", "es", "ES", "es-ES", ',', "%-d/%-m/%Y %-H:%M:%S"},
    {"Portuguese", "pt", "pt", "PT", "pt-PT", ',', "%d/%m/%Y %H:%M:%S"},
    {"Russian", "ru", "ru", "RU", "ru-RU", ',', "%d.%m.%Y %-H:%M:%S"},
    {"Japanese", "ja", "ja", "JP", "ja-JP", '.', "%Y/%m/%d %-H:%M:%S"},
    {"Korean", "ko", "ko", "KR", "ko-KR", '.', "%Y-%m-%d %p %-I:%M:%S", "오전", "오후"},
    {"Chinese", "zh-hant", "zh", "TW", "zh-TW", '.', "%Y/%-m/%-d %p %I:%M:%S", "上午", "下午"},
    {"Chinese_Simplified", "zh-hans", "zh", "CN", "zh-CN", '.', "%Y/%-m/%-d %-H:%M:%S"},
    {"Italian", "it", "en", "US", "it-IT", ',', "%d/%m/%Y %H:%M:%S"},
    {"Turkish", "tr", "en", "US", "tr-TR", ',', "%-d.%m.%Y %H:%M:%S"},
    {"Polish", "pl", "en", "US", "pl-PL", ',', "%d.%m.%Y %H:%M:%S"},
    {"SpanishLatAm", "es-419", "en", "US", "es-419", '.', "%-d/%-m/%Y %-H:%M:%S"},
}};

inline const LanguageFacts& factsOf(Language language) { return languages[std::size_t(language)]; }

inline std::span<const char* const> enumNames(Language) {
    static constexpr auto names = [] {
        std::array<const char*, languageCount> all{};
        for (std::size_t i = 0; i < languageCount; ++i) all[i] = languages[i].name;
        return all;
    }();
    return names;
}
