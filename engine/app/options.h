#pragma once
#include <cstdint>
#include <optional>
#include <string>

/// What the command line asks for.
struct Options {
    bool headless = false;              // no window; game time runs as fast as the machine can
    std::optional<double> seconds;      // end after so much game time
    std::optional<std::uint64_t> seed;  // none: another one each time
    std::string dataFolder;             // empty: the user's own
    std::string scene;                  // empty: where the game starts
    std::string script;                 // a playthrough to follow
    std::string picture;                // write the last frame here
    std::string sound;                  // write what is heard here
    bool tools = false;                 // with the developer's console and displays
    std::string link;                   // what the player has opened the game with
    bool trace = false;                 // the log also tells what comes every frame
};

/// None after printing what is wrong or, when asked, the help; `status` is then the exit status.
std::optional<Options> readOptions(int count, const char* const* words, int& status);
