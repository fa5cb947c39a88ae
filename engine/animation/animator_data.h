#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/animation/clip.h"

/// An animator's data file, read once and shared by all animators that name it. Names have been
/// replaced by indices, so that nothing is looked up while they run.
class AnimatorData {
public:
    /// Read at first use. A missing or broken file gives one without states, after a line in
    /// the log.
    static std::shared_ptr<const AnimatorData> find(const std::string& name);
    static void forgetAll();

    struct Condition {
        enum class Test { above, atLeast, below, atMost, equal, unequal };
        int parameter = 0;
        Test test = Test::unequal;
        float value = 0;

        bool holds(float is) const {
            switch (test) {
                case Test::above: return is > value;
                case Test::atLeast: return is >= value;
                case Test::below: return is < value;
                case Test::atMost: return is <= value;
                case Test::equal: return is == value;
                case Test::unequal: return is != value;
            }
            return false;
        }
    };

    /// From one state to another.
    struct Transition {
        int to = 0;
        float after = 0;  // the normalised time that must have passed
        float blend = 0;  // seconds
        std::vector<Condition> conditions;
        std::vector<int> triggers;  // those among the conditions; used up by taking it

        bool isOpen(float time, const std::vector<float>& parameters) const {
            if (time < after) return false;
            for (const Condition& condition : conditions)
                if (!condition.holds(parameters[std::size_t(condition.parameter)])) return false;
            return true;
        }
    };

    /// A clip's place on the line along which a parameter blends.
    struct Part {
        float at = 0;
        const Clip* clip = nullptr;
    };

    struct State {
        std::string name;
        std::vector<Part> parts;  // none: rests; several: blended by `blendBy`
        int blendBy = -1;
        float speed = 1;
        int speedBy = -1;
        BoneSet bones = 0;
        std::vector<Transition> transitions;
    };

    struct Layer {
        std::string name;
        float weight = 1;
        BoneSet bones = ~BoneSet(0);
        int start = 0;
        std::vector<State> states;             // never empty
        std::vector<Transition> fromAnyState;  // open in every state
    };

    std::string file;  // for log lines
    std::vector<AnimatorParameter> parameters;
    std::vector<Layer> layers;
    std::vector<std::unique_ptr<const Clip>> clips;
    Animated animated;
    BoneSet movingBones = 0;  // in any of the clips

    /// -1 when there is none.
    int parameter(std::string_view name) const;
    int state(int layer, std::string_view name) const;
    const Clip* clip(std::string_view name) const;

    /// Says something about the file only the first time, however many animators notice it.
    void logOnce(const std::string& place, std::string_view what) const;

private:
    mutable std::vector<std::string> logged;
};
