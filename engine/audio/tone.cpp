/*
 * Turns lists of layers into mono samples. Each layer has a source (a wave, noise or a plucked
 * string), which goes through an optional filter, the envelope and overdrive and is then added to
 * the samples of the tone. One random generator passes through the layers in their order, so the
 * same tone and take give the same samples, and a layer's noise depends on the layers before it.
 * For loops, a slightly longer rendering is folded back into its own beginning.
 */
#include "engine/audio/tone.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/random.h"

RECORD(ToneLayer, FIELDS(wave, volume, start, pitch, pitchTo, glide, attack, hold, decay, drive,
                         bend, bendRatio, filter, cutoff, cutoffTo, resonance))

void FieldTraits<Tone>::read(Tone& field, const Json& from, FieldSource& source) {
    if (from.isText())
        field.name = from.toText();
    else if (from.isList())
        FieldTraits<std::vector<ToneLayer>>::read(field.layers, from, source);
    else
        source.wrong("a list of layers or the name of a tone", from);
}
void FieldTraits<Tone>::print(const Tone& field, std::string& to) {
    FieldTraits<std::vector<ToneLayer>>::print(field.layers, to);
}

float Tone::length() const {
    float longest = 0;
    for (const ToneLayer& layer : layers) longest = std::max(longest, layer.start + layer.length());
    return longest;
}

bool Tone::hasNoise() const {
    return std::any_of(layers.begin(), layers.end(), [](const ToneLayer& layer) {
        // A plucked string begins with a random burst, so its takes differ too.
        return layer.wave == Wave::noise || layer.wave == Wave::string;
    });
}

namespace synth {
namespace {

// Has to equal the default of Samples::rate, which render() leaves as it is.
constexpr float rate = 44100;
constexpr float turn = 2 * std::numbers::pi_v<float>;

/// A value that glides by the same factor from sample to sample.
class Glide {
public:
    // The factor reaches `to` after the given time: from 440 to 880 in one second it is
    // 2^(1/44100) per sample. With a 0 at either end there is no such factor, and the value stays
    // as it is.
    Glide(float from, float to, float seconds)
        : value(from),
          factor(to > 0 && from > 0 ? std::pow(to / from, 1 / (seconds * rate)) : 1),
          left(int(seconds * rate)) {}
    float next() {
        if (left-- > 0) value *= factor;
        return value;
    }

private:
    float value, factor;
    int left;
};

/// Rounds off the jump of a square or saw wave, which would whistle otherwise.
float smoothJump(float phase, float perSample) {
    // Corrects one sample's width on either side of the jump. At phase 0 this gives -1, so a saw
    // has -1 + 1 = 0 there, the middle of its jump; a whole sample away nothing is left of it.
    if (phase < perSample) {
        const float t = phase / perSample;
        return t + t - t * t - 1;
    }
    if (phase > 1 - perSample) {
        const float t = (phase - 1) / perSample;
        return t * t + t + t + 1;
    }
    return 0;
}

float waveAt(Wave wave, float phase, float perSample) {
    phase -= std::floor(phase);
    switch (wave) {
        case Wave::triangle: return 4 * std::abs(phase - 0.5f) - 1;
        case Wave::saw: return 2 * phase - 1 - smoothJump(phase, perSample);
        case Wave::square: {
            // The phase as counted from the second jump, the one down in the middle.
            const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
            return (phase < 0.5f ? 1.0f : -1.0f) + smoothJump(phase, perSample) -
                   smoothJump(half, perSample);
        }
        default: return std::sin(turn * phase);
    }
}

/// Karplus-Strong: a burst of noise in a feedback loop with a low-pass filter.
class PluckedString {
public:
    // The averaging in next() delays by half a sample, which is taken off here: 441 Hz needs 100
    // samples, so `delay` is 99.5. The loop also has room for the older neighbour that next()
    // blends in.
    PluckedString(float pitch, Random& random)
        : delay(rate / std::clamp(pitch, 20.0f, 8000.0f) - 0.5f), loop(std::size_t(delay) + 2) {
        float last = 0, sum = 0;
        for (float& value : loop)  // a soft finger: little of the highest
            sum += value = last = 0.7f * last + 0.5f * random.range(-1.0f, 1.0f);
        // The low-pass in the loop hardly dampens a constant offset, so it is taken out first.
        for (float& value : loop) value -= sum / float(loop.size());
    }
    float next() {
        const float back = delay - std::floor(delay);
        const std::size_t size = loop.size();
        const std::size_t near = (at + size - std::size_t(delay)) % size;
        const std::size_t far = (near + size - 1) % size;
        const float heard = loop[near] * (1 - back) + loop[far] * back;
        loop[at] = 0.998f * 0.5f * (heard + before);
        before = heard;
        at = (at + 1) % size;
        return 2 * heard;
    }

private:
    // Has to stay before `loop`, whose size is computed from it.
    float delay;
    std::vector<float> loop;
    std::size_t at = 0;
    float before = 0;
};

/// A state variable filter, which stays calm while its cut-off moves.
class Filter {
public:
    Filter(ToneFilter kind, float resonance)
        : kind(kind), damping(2 - 1.9f * std::clamp(resonance, 0.0f, 1.0f)) {}
    float operator()(float in, float cutoff) {
        // The limit keeps the tangent finite, which grows without bound towards half the sample
        // rate.
        const float g = std::tan(turn / 2 * std::clamp(cutoff / rate, 0.0005f, 0.45f));
        // This and the next two lines need the state left by the last sample, so `band` and `low`
        // may change only after them.
        const float high = (in - (damping + g) * band - low) / (1 + g * (g + damping));
        const float middle = g * high + band;
        const float deep = g * middle + low;
        band = g * high + middle;
        low = g * middle + deep;
        return kind == ToneFilter::low ? deep : kind == ToneFilter::band ? middle : high;
    }

private:
    ToneFilter kind;
    float damping, band = 0, low = 0;
};

/// Rises straight, holds, and fades like something that was struck, to nothing at the end.
float envelope(const ToneLayer& layer, float time) {
    if (time < layer.attack) return time / layer.attack;
    time -= layer.attack + layer.hold;
    if (time <= 0) return 1;
    if (time >= layer.decay) return 0;
    constexpr float steepness = 5;
    const float end = std::exp(-steepness);
    // Shifted and scaled to run from exactly 1 to 0. Halfway through the decay about 0.08 is left.
    return (std::exp(-steepness * time / layer.decay) - end) / (1 - end);
}

/// Adds a layer's sound to the samples, from its start on.
void add(const ToneLayer& layer, std::vector<float>& to, Random& random) {
    const auto start = std::size_t(layer.start * rate);
    const auto count = std::size_t(layer.length() * rate);
    const float glide = layer.glide > 0 ? layer.glide : layer.length();
    Glide frequency(layer.pitch, layer.pitchTo, glide);
    Glide cutoff(layer.cutoff, layer.cutoffTo, glide);
    Filter filter(layer.filter, layer.resonance);
    // Other waves don't use theirs, but building it draws from `random`, so leaving it out would
    // change the noise of this layer and later ones.
    PluckedString string(layer.wave == Wave::string ? layer.pitch : 1000, random);
    float phase = 0, bendPhase = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const float loudness = envelope(layer, float(i) / rate);
        const float perSample = frequency.next() / rate;
        float value = 0;
        if (layer.wave == Wave::noise) {
            value = random.range(-1.0f, 1.0f);
        } else if (layer.wave == Wave::string) {
            value = string.next();
        } else {
            // Divided by `turn` because phases count rounds, not radians. The bend weakens with
            // the loudness, so the tone gets purer as it fades.
            const float bend = layer.bend * loudness * std::sin(turn * bendPhase) / turn;
            value = waveAt(layer.wave, phase + bend, perSample);
            phase += perSample;
            phase -= std::floor(phase);
            bendPhase += perSample * layer.bendRatio;
            bendPhase -= std::floor(bendPhase);
        }
        if (layer.filter != ToneFilter::none) value = filter(value, cutoff.next());
        value *= loudness;
        // Comes after the envelope, so a fading sound is distorted less and less. A value of 1
        // stays 1, while with a drive of 1 a value of 0.1 becomes about 0.2.
        if (layer.drive > 0)
            value = std::tanh(value * (1 + layer.drive)) / std::tanh(1 + layer.drive);
        to[start + i] += layer.volume * value;
    }
}

}  // namespace

Samples render(const Tone& tone, int take) {
    Samples samples;
    Random random(std::uint64_t(7 + take));
    samples.values.resize(std::size_t(tone.length() * rate) + 2);
    for (const ToneLayer& layer : tone.layers) add(layer, samples.values, random);
    return samples;
}

/// What sounds at the end goes on a little longer, and fades out under the next round.
Samples renderLoop(const Tone& tone) {
    constexpr float overlap = 0.05f;
    Tone longer = tone;
    // This includes at least the longest layer, so there are samples beyond `frames` to blend in.
    for (ToneLayer& layer : longer.layers)
        if (layer.start + layer.length() >= tone.length() - 0.001f) layer.hold += overlap;
    Samples samples = render(longer);
    const auto frames = std::size_t(tone.length() * rate);
    const auto more = std::min(frames, std::size_t(overlap * rate));
    for (std::size_t i = 0; i < more; ++i) {
        const float in = float(i) / float(more);
        // The first value is wholly samples.values[frames], the one that follows the last value
        // kept, so going from the end to the beginning makes no jump.
        samples.values[i] = in * samples.values[i] + (1 - in) * samples.values[frames + i];
    }
    samples.values.resize(frames);
    return samples;
}

}  // namespace synth
