#pragma once
#include <string>
#include <vector>

#include "engine/core/field.h"

// Synthesised sounds.

enum class Wave { sine, triangle, square, saw, noise, string };
ENUM_NAMES(Wave, "sine", "triangle", "square", "saw", "noise", "string")

enum class ToneFilter { none, low, band, high };
ENUM_NAMES(ToneFilter, "none", "low", "band", "high")

/// One voice of a tone. Times are in seconds, pitches in hertz; a pitch or cut-off glides evenly
/// from its value to the one named "…To".
struct ToneLayer {
    Wave wave = Wave::sine;  // "string" is a plucked one
    float volume = 1;
    float start = 0;
    float pitch = 440, pitchTo = 0;
    float glide = 0;  // how long that takes; 0 for as long as the layer sounds
    float attack = 0.004f, hold = 0, decay = 0.2f;
    float drive = 0;  // overdrive: its overtones let small loudspeakers play a low sound

    // A second wave that bends the first: `bendRatio` times its pitch, as strong as `bend`.
    // Ratios that are no whole numbers ring like metal.
    float bend = 0, bendRatio = 1;

    ToneFilter filter = ToneFilter::none;
    float cutoff = 1000, cutoffTo = 0;
    float resonance = 0;  // 0 to 1

    float length() const { return attack + hold + decay; }
};

/// Layers that sound together; in a file their list, or the name of one of the bank's tones.
struct Tone {
    std::vector<ToneLayer> layers;
    std::string name;

    float length() const;
    /// Whether one take differs from another.
    bool hasNoise() const;
};
template <>
struct FieldTraits<Tone> {
    static void read(Tone& field, const Json& from, FieldSource& source);
    static void print(const Tone& field, std::string& to);
};

struct Samples {
    int channels = 1;
    int rate = 44100;
    std::vector<float> values;  // interleaved

    float length() const { return float(values.size()) / float(channels * rate); }
};

namespace synth {

/// Starts and ends in silence. Each take has a noise of its own.
Samples render(const Tone& tone, int take = 0);
/// The same without a seam between its end and its beginning.
Samples renderLoop(const Tone& tone);

}  // namespace synth
