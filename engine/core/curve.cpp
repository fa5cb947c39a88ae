/*
 * Evaluates a curve as cubic Hermite pieces between keys sorted by time. The constructor does the
 * sorting, and through relies on it when it works out slopes between neighbours. Straight lines
 * are the same cubics with equal slopes at both ends of a piece.
 */
#include "engine/core/curve.h"

#include <algorithm>
#include <cmath>

#include "engine/core/maths.h"

Curve::Curve(std::vector<Key> points) : keys(std::move(points)) {
    // Stable, so two keys at the same time keep their order and make a jump from the first value
    // to the second.
    std::stable_sort(keys.begin(), keys.end(),
                     [](const Key& a, const Key& b) { return a.time < b.time; });
}

Curve Curve::line(float time0, float value0, float time1, float value1) {
    return through({{time0, value0}, {time1, value1}});
}

Curve Curve::ease(float time0, float value0, float time1, float value1) {
    return Curve({{time0, value0, 0, 0}, {time1, value1, 0, 0}});
}

Curve Curve::through(const std::vector<std::pair<float, float>>& points) {
    std::vector<Key> keys;
    keys.reserve(points.size());
    for (auto [time, value] : points) keys.push_back({time, value, 0, 0});
    Curve curve(std::move(keys));
    for (std::size_t i = 1; i < curve.keys.size(); ++i) {
        Key &from = curve.keys[i - 1], &to = curve.keys[i];
        const float length = to.time - from.time;
        from.slopeOut = to.slopeIn = length > 0 ? (to.value - from.value) / length : 0;
    }
    return curve;
}

float Curve::operator()(float time) const {
    if (keys.empty()) return clamp01(time);
    // Written with "not" so that a NaN time ends here too.
    if (!(time > keys.front().time)) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // The first key strictly later than time, so length is above 0. With keys at 0, 1, 1 and 2,
    // time 1 falls between the second 1 and 2.
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float t, const Key& key) { return t < key.time; });
    const Key &a = next[-1], &b = next[0];
    const float length = b.time - a.time;
    // Has to come before the cubic, where an infinite slope times 0 would give NaN.
    if (std::isinf(a.slopeOut) || std::isinf(b.slopeIn)) return a.value;  // a step
    const float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.slopeOut +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.slopeIn;
}
