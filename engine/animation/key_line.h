#pragma once
#include <vector>

#include "engine/core/maths.h"

/// Up to four numbers over time, told by keys. Between two keys it runs straight; with more it
/// passes smoothly through the middle ones and never beyond any. Outside the keys it holds the
/// end values.
class KeyLine {
public:
    struct Key {
        float time = 0;
        Vec4 value{0};
    };

    KeyLine() = default;
    /// `cyclic`: the end runs into the start, so the slope is the same there.
    explicit KeyLine(std::vector<Key> keys, bool cyclic = false);
    /// Jumps from value to value.
    static KeyLine steps(std::vector<Key> keys);

    Vec4 at(float time) const;
    bool empty() const { return keys.empty(); }
    float endTime() const { return keys.empty() ? 0 : keys.back().time; }

private:
    std::vector<Key> keys;     // in the order of their times
    std::vector<Vec4> slopes;  // none: it jumps
};
