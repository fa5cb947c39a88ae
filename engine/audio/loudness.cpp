/*
 * Measures how loud a sound seems and brings it to a common level. loudness sends each channel
 * through filters that imitate the ear and a small loudspeaker, gathers the power in overlapping
 * moments and averages those that aren't quiet. level turns the distance from the common loudness
 * into one gain for the whole sound, then bends the peaks that come out too high.
 */
#include "engine/audio/loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace synth {
namespace {

/// A filter of second order, by the coefficients of its transfer function.
class Biquad {
public:
    // Dividing by a0 here spares the division for each sample.
    Biquad(double b0, double b1, double b2, double a0, double a1, double a2)
        : b{b0 / a0, b1 / a0, b2 / a0}, a{a1 / a0, a2 / a0} {}
    // The state carries over from sample to sample, so each channel needs a filter of its own, fed
    // in order. state[0] has to be renewed first, as it takes the old state[1].
    double operator()(double in) {
        const double out = b[0] * in + state[0];
        state[0] = b[1] * in - a[0] * out + state[1];
        state[1] = b[2] * in - a[1] * out;
        return out;
    }

private:
    double b[3], a[2], state[2] = {0, 0};
};

// Lets nothing through at 0 Hz and everything at half the rate; `frequency` must lie below that
// half, where the tangent has its pole.
Biquad highPass(double frequency, double quality, double rate) {
    const double k = std::tan(std::numbers::pi * frequency / rate);
    return {1, -2, 1, 1 + k / quality + k * k, 2 * (k * k - 1), 1 - k / quality + k * k};
}

/// The head makes everything above some 1.5 kHz louder: ITU-R BS.1770, first stage.
Biquad headShelf(double rate) {
    // Low tones pass unchanged, while the highest are multiplied by `high`: 1.58486 is 4 dB.
    const double k = std::tan(std::numbers::pi * 1681.97 / rate);
    const double quality = 0.70718, high = 1.58486, middle = 1.25872;
    return {high + middle * k / quality + k * k,
            2 * (k * k - high),
            high - middle * k / quality + k * k,
            1 + k / quality + k * k,
            2 * (k * k - 1),
            1 - k / quality + k * k};
}

constexpr double smallSpeakerLowest = 250;  // hertz; a laptop plays little below

}  // namespace

float loudness(const Samples& samples) {
    const auto channels = std::size_t(samples.channels);
    const auto rate = std::size_t(samples.rate);
    const std::size_t frames = samples.values.size() / channels;
    // Moments of a tenth of a second overlap by half: at 44100 Hz a moment is 4410 frames and a
    // hop 2205. The rate must be at least 20, or the hop would be 0 and divide below.
    const std::size_t moment = rate / 10, hop = moment / 2;
    std::vector<double> powers(frames / hop + 2);  // of a hop each
    for (std::size_t channel = 0; channel < channels; ++channel) {
        Biquad head = headShelf(double(rate)), rumble = highPass(38.135, 0.5003, double(rate));
        Biquad small = highPass(smallSpeakerLowest, 0.707, double(rate));
        for (std::size_t i = 0; i < frames; ++i) {
            const double large = rumble(head(double(samples.values[i * channels + channel])));
            const double little = small(large);
            // Divided by the frames of a moment, not of a hop, so that two neighbouring hops add
            // up to the moment's mean power. Channels are summed: the same signal in two of them
            // measures 3 dB more than in one.
            powers[i / hop] += (large * large + little * little) / 2 / double(moment);
        }
    }
    double loudest = 0, sum = 0;
    // Going upwards, powers[i + 1] is still a single hop when it is added. The last entry has no
    // partner and is dropped afterwards.
    for (std::size_t i = 0; i + 1 < powers.size(); ++i) {
        powers[i] += powers[i + 1];
        loudest = std::max(loudest, powers[i]);
    }
    powers.pop_back();
    constexpr double quiet = 0.1;  // beside the loudest moment
    int count = 0;
    for (const double power : powers) {
        // A tenth of the power is 10 dB below the loudest moment. In pure silence nothing is below
        // 0, so all moments count and the result is -120 dB.
        if (power < quiet * loudest) continue;
        sum += power;
        ++count;
    }
    return float(10 * std::log10(sum / std::max(count, 1) + 1e-12));
}

void level(Samples& samples) {
    constexpr float common = -18, mostGain = 40, knee = 0.7f, most = 0.95f;
    // A sound at -30 dB gets 12 dB, a factor of about 3.98. The limit of 40 dB, a factor of 100,
    // keeps near silence from being blown up without end.
    const float gain = std::pow(10.0f, std::min(common - loudness(samples), mostGain) / 20);
    for (float& value : samples.values) {
        value *= gain;
        // Up to 0.7 a value stays as it is; beyond, it nears 0.95 without passing it, and the
        // curve leaves the knee with the same slope. So 0.95 becomes about 0.89.
        const float over = std::abs(value) - knee;
        if (over > 0)
            value = std::copysign(knee + (most - knee) * std::tanh(over / (most - knee)), value);
    }
}

}  // namespace synth
