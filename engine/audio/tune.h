#pragma once
#include <string>
#include <vector>

#include "engine/audio/tone.h"

/// One instrument of a tune and what it plays. The notes stand one step apart:
///     ["a2+e3 - . c#4 | d4 . . .", "e4 - . ."]
/// "+" sounds notes together, ">" before them accents them, "." is a rest, "-" holds the last notes a
/// step longer (on instruments that can hold one). "|" and the end of a line end a bar; "%" is the bar
/// before once more. A part that is shorter than the others starts over.
struct TunePart {
    Tone tone;  // its pitches are meant for the note a4
    float volume = 1;
    float pan = 0;                   // -1 left to 1 right
    float step = 0.5f;               // in beats
    std::vector<std::string> notes;  // in lines
};
using Tune = std::vector<TunePart>;

struct Note {
    int step = 0, steps = 1;
    float pitch = 440;
    bool accent = false;
};
struct Notes {
    std::vector<Note> notes;
    int steps = 0;
    std::string wrongWord;  // the first that is no note
};

namespace synth {

Notes readNotes(const std::vector<std::string>& lines);
float beats(const Tune& tune);
/// In two channels, exactly as long as its beats. What rings on at the end sounds at the start,
/// so that the tune can go round without a seam.
Samples render(const Tune& tune, float tempo);

}  // namespace synth
