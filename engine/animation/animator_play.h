#pragma once
#include "engine/animation/animator_data.h"

class Animator;

/// An event whose moment has come.
struct DueEvent {
    Ref<Animator> animator;
    int layer;
    int visit;     // void when the layer has left this stay in a state meanwhile
    float moment;  // 0 at the start of the frame, 1 at its end
    const TimedCall* call;
};

/// An animator at work: where its layers stand, and the pose that follows from it.
class AnimatorPlay {
public:
    AnimatorPlay(std::shared_ptr<const AnimatorData> data, std::string name);

    struct Layer {
        int state = 0;
        float time = 0;  // normalised; a looping clip starts again at 1
        int loops = 0;
        bool fresh = true;  // an event at exactly this time is still to come
        float weight = 1;
        float fadeLeft = 0;  // seconds
        int visit = 0;       // every stay in a state has its own number

        // For poses that are set again and again.
        float setAt = 0;                                    // the time that was set last
        float setWhen = -1;                                 // game time of that
        float silent = 0;                                   // events so near ahead have been fired
        const AnimatorData::Transition* leaving = nullptr;  // in this frame
    };

    const std::shared_ptr<const AnimatorData> data;
    const std::string name;  // of its file
    std::vector<float> parameters;
    std::vector<Layer> layers;

    const AnimatorData::State& stateOf(int layer) const {
        const auto at = std::size_t(layer);
        return data->layers[at].states[std::size_t(layers[at].state)];
    }
    bool isStillIn(int layer, int visit) const {
        return std::size_t(layer) < layers.size() && layers[std::size_t(layer)].visit == visit;
    }
    /// A clip that plays now still has this call before it.
    bool willCall(std::string_view operation) const;
    /// All as at the beginning, but bones and fields stay where they are.
    void reset();
    void enter(int layer, int state, float time, float blend);
    /// The same state's pose at another time.
    void setTime(int layer, float time);
    bool isHeldIn(int layer, int state) const;
    void showClip(const Clip& clip, float time, float weight) { shown = {&clip, time, weight}; }

    /// As soon as the animator joins the world: the game may take bones elsewhere.
    void findBones(SceneObject& root);
    /// Finds all that the clips animate below the animator's object, as it stands now.
    void bind(Animator& animator);
    bool isBound() const { return bound; }

    /// Returns how the figure moved, as seen by itself.
    BoneOffset advance(float seconds, Animator& animator, std::vector<DueEvent>& due);
    void pose(float seconds);

private:
    using State = AnimatorData::State;
    using Transition = AnimatorData::Transition;

    struct Bone {
        Ref<SceneObject> object;
        const SceneObject* parent = nullptr;  // while it hangs elsewhere it is left alone
        Vec3 position{0};                     // as found
        Quat rotation = noTurn;
        BoneOffset shown;
        float fadeLeft = 0;
    };
    struct Field {
        FieldLink link;
        Vec4 before{0};  // what it goes back to when no clip animates it any more
        bool taken = false;
        bool touched = false;
    };
    /// One clip, or two with the share of the second.
    struct Mix {
        const Clip* first = nullptr;
        const Clip* second = nullptr;
        float share = 0;

        const Clip* leading() const { return share < 0.5f ? first : second; }
    };

    Mix mixOf(const State& state) const;
    /// Normalised time in a second.
    float pace(const State& state, const Mix& mix) const;
    const Transition* openTransition(int layer) const;
    void takeTransitions(Animator& animator, std::vector<DueEvent>& due);
    BoneOffset run(int layer, float seconds, Animator& animator, std::vector<DueEvent>& due);
    void layPose(const Mix& mix, float time, BoneSet among, float weight);
    void animateFields();

    std::vector<Bone> bones;
    std::vector<Field> fields;
    struct {
        const Clip* clip = nullptr;
        float time = 0, weight = 0;
    } shown;
    /// Events that were passed by setting the time.
    std::vector<std::pair<int, const TimedCall*>> passed;
    bool bound = false;
};
