#include "engine/app/options.h"

#include <charconv>
#include <cstdio>
#include <cstring>

const char* Options::help =
    "  --headless      without a window, as fast as the machine can\n"
    "  --seconds N     end after N seconds of game time\n"
    "  --seed N        the same chances every time\n"
    "  --data DIR      keep saves and settings in DIR\n"
    "  --scene NAME    start in this scene\n"
    "  --script FILE   follow a playthrough; the exit status says whether it held\n"
    "  --shot FILE     write the last frame as a picture (PNG)\n"
    "  --help          this text\n";

namespace {

template <class Number>
bool readNumber(const char* word, Number& number) {
    const char* end = word + std::strlen(word);
    const auto [stop, error] = std::from_chars(word, end, number);
    return error == std::errc() && stop == end;
}

}  // namespace

std::optional<Options> readOptions(int count, const char* const* words, int& status) {
    Options options;
    status = 2;
    for (int i = 1; i < count; ++i) {
        const std::string option = words[i];
        if (option == "--help") {
            std::printf("Veilgate\n\n%s", Options::help);
            status = 0;
            return std::nullopt;
        }
        if (option == "--headless") {
            options.headless = true;
            continue;
        }
        const char* value = i + 1 < count ? words[i + 1] : nullptr;
        double seconds = 0;
        bool known = true, right = value != nullptr;
        if (option == "--seconds") {
            right = right && readNumber(value, seconds) && seconds >= 0;
            options.seconds = seconds;
        } else if (option == "--seed") {
            right = right && readNumber(value, options.seed);
        } else if (option == "--data") {
            if (right) options.dataFolder = value;
        } else if (option == "--scene") {
            if (right) options.scene = value;
        } else if (option == "--script") {
            if (right) options.script = value;
        } else if (option == "--shot") {
            if (right) options.picture = value;
        } else {
            known = false;
        }
        if (!known || !right) {
            std::fprintf(stderr,
                         known ? "%s needs a value of its kind. The options:\n%s"
                               : "%s is not an option. The options:\n%s",
                         option.c_str(), Options::help);
            return std::nullopt;
        }
        ++i;
    }
    status = 0;
    return options;
}
