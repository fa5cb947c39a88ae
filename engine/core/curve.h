#pragma once
#include <utility>
#include <vector>

/// A smooth line through keys. Outside the keys it holds its end values; without keys it is the
/// straight line from 0 at 0 to 1 at 1.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float slopeIn = 0, slopeOut = 0;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);
    /// Straight from one point to the other.
    static Curve line(float time0, float value0, float time1, float value1);
    /// Flat at both ends.
    static Curve ease(float time0, float value0, float time1, float value1);
    /// Straight lines from point to point: {time, value}, …
    static Curve through(const std::vector<std::pair<float, float>>& points);
    static Curve constant(float value) { return line(0, value, 1, value); }

    float operator()(float time) const;
    bool empty() const { return keys.empty(); }
    float endTime() const { return keys.empty() ? 1 : keys.back().time; }
    const std::vector<Key>& points() const { return keys; }

private:
    std::vector<Key> keys;
};
