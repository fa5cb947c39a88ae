#pragma once
#include <bit>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/animation/animated_field.h"
#include "engine/animation/key_line.h"
#include "engine/animation/timed_rows.h"

/// How far a bone is from where its figure was built, as seen from its parent.
struct BoneOffset {
    Quat turn = noTurn;
    Vec3 move{0};

    /// From here towards the other; `share` is 0 to 1.
    void approach(const BoneOffset& other, float share) {
        const float sign = glm::dot(turn, other.turn) < 0 ? -1.0f : 1.0f;  // the shorter way
        const Quat sum = turn * (1 - share) + other.turn * (share * sign);
        turn = sum * (1 / std::sqrt(glm::dot(sum, sum)));
        move += (other.move - move) * share;
    }
    /// Appends a movement that is given in this offset's own space.
    void append(const BoneOffset& way) {
        move += turn * way.move;
        turn = turn * way.turn;
    }
};

/// A set of the bones that a data file knows, by their numbers.
using BoneSet = std::uint64_t;
constexpr int mostBones = 64;

template <class Visit>
void forEachBone(BoneSet bones, Visit visit) {
    for (; bones; bones &= bones - 1) visit(std::size_t(std::countr_zero(bones)));
}

/// A bone in a pose: its turn [x, y, z], or {"turn": …, "move": …}.
struct BonePose {
    Vec3 turn{0}, move{0};
    bool turns = false, moves = false;
};
template <>
struct FieldTraits<BonePose> {
    static void read(BonePose& field, const Json& from, FieldSource& source);
    static void print(const BonePose&, std::string&) {}
};

/// A clip as its file tells it.
struct ClipText {
    float length = 0;  // none: up to the last key or event
    bool loop = false;
    bool mirror = false;  // left and right change places
    std::vector<TimedCall> events;
    std::vector<Timed<Vec3>> move;   // the whole figure, from where it stood at the start
    std::vector<Timed<float>> turn;  // its heading
    std::vector<Timed<NamedValues<BonePose>>> poses;
    NamedValues<std::vector<Timed<AnyValue>>> fields;
};

/// All that the clips of one file animate, numbered in the order in which they first do.
struct Animated {
    std::vector<std::string> bones;
    std::vector<AnimatedField> fields;
    NamedValues<std::vector<std::string>> groups;  // bones that share a pose

    /// The bones of a group, or the one of this name.
    std::vector<std::string> bonesOf(const std::string& name) const {
        for (const auto& [group, members] : groups)
            if (group == name) return members;
        return {name};
    }
};

/// A clip ready to be played by any number of animators. Times are normalised.
class Clip {
public:
    Clip(std::string name, const ClipText& text, Animated& all, RecordReader& file);

    const std::string name;
    float length = 1;  // seconds
    bool loops = false;
    std::vector<TimedCall> events;  // in the order of their times

    struct FieldLine {
        std::size_t field;
        KeyLine line;  // in seconds
    };
    std::vector<FieldLine> fields;

    BoneSet bones = 0;
    BoneSet movingBones = 0;  // the others only turn

    /// The two stored frames around a moment; looked up once for all bones of a clip.
    struct Moment {
        const BoneOffset* before;
        const BoneOffset* after;
        float share;
    };
    Moment moment(float time) const {
        const float place = clamp01(time) * float(frames - 1);
        const int frame = std::min(int(place), frames - 2);
        const BoneOffset* before = poses.data() + std::size_t(frame) * width;
        return {before, before + width, place - float(frame)};
    }

    bool travels() const { return !way.empty() || !heading.empty(); }
    /// How the whole figure moves from one time to a later or earlier one, as seen by itself.
    BoneOffset travel(float from, float to) const;

private:
    void readFields(const ClipText& text, Animated& all, RecordReader& file);
    void bakePoses(const ClipText& text, Animated& all, RecordReader& file);

    // Frame after frame, in each the clip's bones in the order of their numbers.
    std::vector<BoneOffset> poses;
    std::size_t width = 0;
    int frames = 2;
    KeyLine way, heading;
};
