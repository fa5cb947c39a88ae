/*
 * Reads the command line into Options, word by word. Flags stand alone, a link is known by its
 * form, and other options take the next word as their value. The first word that doesn't fit ends
 * the reading with the help text on stderr and no options.
 */
#include "engine/app/options.h"

#include <charconv>
#include <cstdio>

#include "engine/core/assets.h"
#include "engine/core/links.h"

namespace {

/// ./play shows the same text before anything is built.
std::string help() {
    return assets::read(assets::programFolder() / "assets/options.txt").value_or("");
}

// The whole word has to be the number: "12x" stops before the end and is refused, and so is "-1"
// for an unsigned type.
template <class Number>
bool readNumber(const std::string& word, Number& number) {
    const char* end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, number);
    return error == std::errc() && stop == end;
}

}  // namespace

std::optional<Options> readOptions(int count, const char* const* words, int& status) {
    Options options;
    // Holds for all returns on a mistake; help and success set 0 themselves.
    status = 2;
    for (int i = 1; i < count; ++i) {
        const std::string option = words[i];
        if (option == "--help") {
            std::printf("%s", help().c_str());
            status = 0;
            return std::nullopt;
        }
        if (option == "--headless" || option == "--trace" || option == "--tools") {
            (option == "--trace"   ? options.trace
             : option == "--tools" ? options.tools
                                   : options.headless) = true;
            continue;
        }
        if (!option.starts_with("-") && links::isLink(option)) {
            options.link = option;
            continue;
        }
        const std::string value = i + 1 < count ? words[i + 1] : "";
        // A word with two dashes counts as the next option, so "--seconds --trace" lacks its
        // value. A single dash passes here; "--seconds -5" is refused by the range check below.
        bool known = true, right = !value.empty() && !value.starts_with("--");
        if (option == "--seconds")
            right = readNumber(value, options.seconds.emplace()) && *options.seconds >= 0;
        else if (option == "--seed")
            right = readNumber(value, options.seed.emplace());
        else if (option == "--data")
            options.dataFolder = value;
        else if (option == "--scene")
            options.scene = value;
        else if (option == "--script")
            options.script = value;
        else if (option == "--shot")
            options.picture = value;
        else if (option == "--sound")
            options.sound = value;
        else
            known = false;
        if (!known || !right) {
            std::fprintf(stderr,
                         known ? "%s needs a value of its kind. The options:\n%s"
                               : "%s is not an option. The options:\n%s",
                         option.c_str(), help().c_str());
            return std::nullopt;
        }
        // Steps over the value, which has been used.
        ++i;
    }
    status = 0;
    return options;
}
