/*
 * Reads tunes written as words and renders them to a stereo loop. The words become notes counted
 * in steps, and the longest part sets the length of the tune. Within a part, each combination of
 * pitch and duration is synthesised once and mixed in wherever it occurs. Shorter parts go round
 * until the tune is full, and what rings past the end is added at the beginning.
 */
#include "engine/audio/tune.h"

#include <cmath>
#include <map>
#include <numbers>
#include <sstream>

RECORD(TunePart, FIELDS(tone, volume, pan, step, notes))

namespace synth {
namespace {

/// "c#4" to hertz; 0 when it is no note.
float pitchOf(std::string_view word) {
    constexpr int a4 = 4 * 12 + 9;
    constexpr int semitones[] = {9, 11, 0, 2, 4, 5, 7};  // of a to g
    if (word.size() < 2 || word[0] < 'a' || word[0] > 'g') return 0;
    int semitone = semitones[word[0] - 'a'];
    word.remove_prefix(1);
    if (word[0] == '#' || word[0] == 'b') {
        semitone += word[0] == '#' ? 1 : -1;
        word.remove_prefix(1);
    }
    if (word.size() != 1 || word[0] < '0' || word[0] > '8') return 0;
    // Counts semitones from c0: "c#4" is 4 * 12 + 1 = 49, which is 8 below a4 at 57, so about 277
    // Hz.
    return 440 * std::exp2(float((word[0] - '0') * 12 + semitone - a4) / 12);
}

/// The tone of a part as it sounds for one note.
Tone tuned(const TunePart& part, const Note& note, float stepSeconds) {
    Tone tone = part.tone;
    for (ToneLayer& layer : tone.layers) {
        // Tones are taken as written for 440 Hz. A `pitchTo` of 0 stays 0 and still means no
        // glide.
        layer.pitch *= note.pitch / 440;
        layer.pitchTo *= note.pitch / 440;
        // What is struck or plucked only rings on.
        if (layer.hold > 0) layer.hold += float(note.steps - 1) * stepSeconds;
    }
    return tone;
}

}  // namespace

Notes readNotes(const std::vector<std::string>& lines) {
    Notes read;
    struct Bar {
        std::size_t note;  // its first one
        int step;
    };
    Bar before{0, 0}, bar{0, 0};
    std::size_t held = 0;  // where the notes begin that "-" holds
    const auto wrong = [&](const std::string& word) {
        if (read.wrongWord.empty()) read.wrongWord = word;
    };
    const auto endBar = [&] {
        // Empty bars don't count, so a "|" at the end of a line doesn't add one.
        if (read.steps > bar.step) before = std::exchange(bar, {read.notes.size(), read.steps});
    };
    const auto repeatBar = [&] {
        const int length = bar.step - before.step;
        for (std::size_t i = before.note; i < bar.note; ++i) {
            Note note = read.notes[i];
            note.step += length;
            read.notes.push_back(note);
        }
        read.steps += length;
        held = read.notes.size();
        // Finds the copied notes that last to the end of the bar, so that a "-" after the repeat
        // holds them.
        while (held > bar.note &&
               read.notes[held - 1].step + read.notes[held - 1].steps == read.steps)
            --held;
    };
    const auto play = [&](std::string word) {
        held = read.notes.size();
        const bool accent = word[0] == '>';
        std::istringstream together(word.substr(accent));
        for (std::string name; std::getline(together, name, '+');) {
            if (const float pitch = pitchOf(name); pitch > 0)
                read.notes.push_back({read.steps, 1, pitch, accent});
            else
                wrong(word);
        }
        // A wrong word takes its step too, so what follows keeps its time.
        ++read.steps;
    };
    for (const std::string& line : lines) {
        std::istringstream words(line);
        for (std::string word; words >> word;) {
            if (word == "|") {
                endBar();
            } else if (word == "%") {
                // Works only at the start of a bar that has another before it. A bar of 8 steps is
                // copied 8 steps later, and a further "| %" repeats that copy.
                bar.step > 0 && read.steps == bar.step ? repeatBar() : wrong(word);
            } else if (word == "-") {
                // After a rest `held` is the end of the notes, so this lengthens nothing and is
                // one more rest.
                for (std::size_t i = held; i < read.notes.size(); ++i) ++read.notes[i].steps;
                ++read.steps;
            } else if (word == ".") {
                held = read.notes.size();
                ++read.steps;
            } else {
                play(word);
            }
        }
        endBar();
    }
    return read;
}

float beats(const Tune& tune) {
    float longest = 0;
    for (const TunePart& part : tune)
        longest = std::max(longest, float(readNotes(part.notes).steps) * part.step);
    return longest;
}

Samples render(const Tune& tune, float tempo) {
    constexpr float accent = 1.5f;
    Samples samples{.channels = 2};
    const auto rate = float(samples.rate);
    // Whole ones, or layers of different lengths would leave each other while they go round for hours.
    const float beatFrames = std::round(60 / tempo * rate), beatSeconds = beatFrames / rate;
    const auto frames = std::size_t(std::lround(beats(tune) * beatFrames));
    samples.values.resize(2 * frames);
    for (const TunePart& part : tune) {
        const Notes read = readNotes(part.notes);
        const float stepSeconds = part.step * beatSeconds;
        // Turns -1 to 1 into 0 to a quarter turn, which keeps the power of both sides together the
        // same; in the middle each gets 0.71 of the volume.
        const float angle = (part.pan + 1) * std::numbers::pi_v<float> / 4;
        const float left = part.volume * std::cos(angle), right = part.volume * std::sin(angle);
        std::map<std::pair<float, int>, Samples> rendered;
        const float length = float(read.steps) * stepSeconds;
        // A part without steps would never advance, hence the check of `length`. The tolerance
        // keeps a rounding error from starting one round too many.
        for (float round = 0; length > 0 && round < samples.length() - 0.001f; round += length)
            for (const Note& note : read.notes) {
                Samples& sound = rendered[{note.pitch, note.steps}];
                // A rendered tone has at least two samples, so an empty one hasn't been made yet.
                if (sound.values.empty()) sound = render(tuned(part, note, stepSeconds));
                auto at = std::size_t((round + float(note.step) * stepSeconds) * rate);
                for (float value : sound.values) {
                    if (note.accent) value *= accent;
                    // Besides fading notes, this wraps a round that crosses the end: with 4 beats
                    // in a tune of 6, beats 6 and 7 land on 0 and 1.
                    at = at < frames ? at : at % frames;
                    samples.values[2 * at] += left * value;
                    samples.values[2 * at + 1] += right * value;
                    ++at;
                }
            }
    }
    return samples;
}

}  // namespace synth
