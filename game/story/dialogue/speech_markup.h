#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// A line of speech, read: what is shown, and how each of its characters appears.
///
///     [speed20]                        letters a second from here on
///     [beat] [pause] [longpause]       a wait before the next letter
///     [anim] [sound] [camera]          the speaker does the next thing on his list
///     [number]                         a number that the game knows
///     [shake]what shakes[/]  [wobble]what swings[/]
///
/// Nothing else may stand inside of the last two.
struct SpeechMarkup {
    std::string text;

    // Positions count the characters of `text`, its tags included.
    std::vector<float> charSpeedList;  // letters a second, for every character
    std::vector<int> charShakeList, charWobbleList;

    /// Hears "anim", "sound" and "camera" as they are met.
    using Act = std::function<void(std::string_view what)>;
    static SpeechMarkup parse(std::string_view line, int number = 0, const Act& act = {});
};
