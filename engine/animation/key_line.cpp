/*
 * Sorts keys by time, gives each a slope and runs a cubic curve between neighbours. The
 * constructor works out the slopes once; at() looks up the two keys around a time. A line from
 * steps() has keys but no slopes, which at() takes as the sign to jump.
 */
#include "engine/animation/key_line.h"

#include <algorithm>

namespace {

std::vector<KeyLine::Key> inOrder(std::vector<KeyLine::Key> keys) {
    std::stable_sort(keys.begin(), keys.end(),
                     [](const auto& a, const auto& b) { return a.time < b.time; });
    return keys;
}

Vec4 slope(const KeyLine::Key& from, const KeyLine::Key& to) {
    // The floor of 1e-4 keeps two keys of the same time from dividing by zero.
    return (to.value - from.value) / std::max(to.time - from.time, 1e-4f);
}

/// Flat where the line turns back, so that it never swings past a key.
Vec4 between(Vec4 before, Vec4 after) {
    // Slopes 1 and 3 give 2 * 3 / 4 = 1.5; opposite signs or a zero leave 0.
    Vec4 slope{0};
    for (int i = 0; i < 4; ++i)
        if (before[i] * after[i] > 0) slope[i] = 2 * before[i] * after[i] / (before[i] + after[i]);
    return slope;
}

}  // namespace

KeyLine::KeyLine(std::vector<Key> unordered, bool cyclic) : keys(inOrder(std::move(unordered))) {
    const std::size_t last = keys.size() - 1;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (keys.size() == 1)
            slopes.push_back(Vec4(0));
        else if (i > 0 && i < last)
            slopes.push_back(between(slope(keys[i - 1], keys[i]), slope(keys[i], keys[i + 1])));
        else if (cyclic && keys[0].value == keys[last].value)
            slopes.push_back(between(slope(keys[last - 1], keys[last]), slope(keys[0], keys[1])));
        else
            slopes.push_back(i == 0 ? slope(keys[0], keys[1]) : slope(keys[i - 1], keys[i]));
    }
}

KeyLine KeyLine::steps(std::vector<Key> unordered) {
    KeyLine line;
    line.keys = inOrder(std::move(unordered));
    return line;
}

Vec4 KeyLine::at(float time) const {
    if (keys.empty()) return Vec4(0);
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float t, const Key& key) { return t < key.time; });
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end() || slopes.empty()) return next[-1].value;
    // Here b.time > time >= a.time, so length is above 0 even where keys share a time.
    const Key &a = next[-1], &b = next[0];
    const auto i = std::size_t(next - keys.begin());
    const float length = b.time - a.time;
    const float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    // Slopes are per second, hence the factor length. At t = 0.5 both values count half, the
    // slopes 0.125 and -0.125 of length.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * slopes[i - 1] +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * slopes[i];
}
