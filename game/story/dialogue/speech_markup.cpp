/*
 * Splits a line with square-bracket tags into the text to show and lists that say how it is typed
 * and moved. Reader takes one character after another: tags are swallowed, while shown characters
 * go into the text together with a speed for their position. Those positions link the speeds to
 * the shake and wobble lists. Angle-bracket tags stay in the text and take up positions, too.
 */
#include "game/story/dialogue/speech_markup.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <utility>

#include "engine/core/characters.h"
#include "engine/core/log.h"

namespace {

/// The last number in the tag's name; none keeps the speed.
float speedIn(const std::string& tag, float speed) {
    // The search runs backwards from the end, so "speed2=30" gives 30. Digits alone count, which
    // means whole numbers.
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto last = std::find_if(tag.rbegin(), tag.rend(), isDigit);
    const auto first = std::find_if_not(last, tag.rend(), isDigit);
    return last == first ? speed
                         : std::strtof(std::string(first.base(), last.base()).c_str(), nullptr);
}

/// Seconds before the next letter; 0: this tag is none of them.
float waitOf(std::string_view tag) {
    if (tag == "beat") return 0.15f;
    if (tag == "pause") return 0.3f;
    return tag == "longpause" ? 0.6f : 0;
}

class Reader {
public:
    Reader(int number, const SpeechMarkup::Act& act) : number(number), act(act) {}

    SpeechMarkup read(std::string_view line) {
        for (std::size_t at = 0; at < line.size();) take(characters::next(line, at));
        if (!tag.empty()) logInfo("Speech: [", tag, "] is never closed: ", line);
        // Both size tags have the same length, so the positions gathered before stay valid.
        enlargeSmallPrint();
        return std::move(result);
    }

private:
    // A span is closed by a bare "[/]": letters after the slash would be added to the name still
    // held in tag, and endSpan would not know it.
    void take(char32_t c) {
        if (c == '[') {
            inTag = true;
        } else if (c == ']') {
            inTag = false;
            std::exchange(closes, false) ? endSpan() : beginTag();
        } else if (inTag && c == '/') {
            closes = true;
        } else if (inTag) {
            characters::append(tag, c < 128 ? std::tolower(int(c)) : c);
        } else {
            show(c);
        }
    }

    void beginTag() {
        std::string name = std::exchange(tag, {});
        // A new speed holds until the next speed tag or the end of the line, as each line gets a
        // new Reader.
        if (name.find("speed") != std::string::npos)
            speed = speedIn(name, speed);
        else if (const float wait = waitOf(name); wait > 0)
            pause = wait;
        else if (name == "number")
            for (const char digit : std::to_string(number)) show(char32_t(digit));
        else if (name == "anim" || name == "sound" || name == "camera")
            act ? act(name) : void();
        else
            tag = std::move(name);  // a span, until it is closed
    }

    // Spans are added in reading order, which keeps both lists sorted for the binary search in
    // NPCSpeechBubble.
    void endSpan() {
        if (tag == "shake")
            result.charShakeList.insert(result.charShakeList.end(), span.begin(), span.end());
        else if (tag == "wobble")
            result.charWobbleList.insert(result.charWobbleList.end(), span.begin(), span.end());
        else
            logInfo("Speech: there is no [", tag, "]…[/]");
        tag.clear();
        span.clear();
    }

    void show(char32_t c) {
        if (!tag.empty()) span.push_back(int(result.charSpeedList.size()));
        characters::append(result.text, c);
        // A pause is kept for the next character outside a rich tag. In "[beat]<b>Hi" the three
        // characters of "<b>" take the usual speed and the H gets 1 / 0.15, about 6.7 a second,
        // which the bubble turns back into a wait of 0.15 seconds.
        const bool isTyped = !inRichTag && c != '<';
        if (c == '<') inRichTag = true;
        if (c == '>') inRichTag = false;
        result.charSpeedList.push_back(isTyped && pause > 0 ? 1 / std::exchange(pause, 0.0f)
                                                            : speed);
    }

    /// Asides in a bubble must be readable on a small screen, too.
    void enlargeSmallPrint() {
        constexpr std::string_view small = "<size=20>", larger = "<size=28>";
        for (std::size_t at = 0; (at = result.text.find(small, at)) != std::string::npos;)
            result.text.replace(at, small.size(), larger);
    }

    static constexpr float usualSpeed = 60;
    const int number;
    const SpeechMarkup::Act& act;
    SpeechMarkup result;
    std::string tag;        // its name; stays while a span is open
    std::vector<int> span;  // positions
    float speed = usualSpeed, pause = 0;
    bool inTag = false, closes = false;
    bool inRichTag = false;  // as <b>
};

}  // namespace

SpeechMarkup SpeechMarkup::parse(std::string_view line, int number, const Act& act) {
    return Reader(number, act).read(line);
}
