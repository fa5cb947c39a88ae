#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class AnimatorPlay;

/// What the game tells an animator, and what the conditions in its file ask for.
struct AnimatorParameter {
    enum class Kind { boolean, whole, number, trigger };

    std::string name;
    Kind kind = Kind::boolean;
    float value = 0;  // at the start
};

/// Runs the state machine of a data file (docs/animation.md): states that play clips, and the
/// transitions between them. A clip poses bones, which are ordinary objects found by name below
/// this one, and calls operations by name on the components of this object. It fires its events in
/// the order of their times, each once. A state that is left on a condition fires no more; one
/// that is left because its time is up has fired them all.
class Animator : public Component {
public:
    Animator();
    ~Animator() override;

    static constexpr int anyLayer = -1;  // the first layer that has the state

    // Set by the scene.
    std::string data;               // assets/animators/DATA.json; another one starts anew
    Ref<SceneObject> tells;         // whose components hear the clips' calls, beside those here
    float speed = 1;                // 0 freezes it: transitions wait, too
    bool rootMotion = false;        // clips move the object; else they play on the spot
    bool keepStateWhenOff = false;  // else switching off resets states and parameters
    bool unscaledTime = false;      // goes on while game time stands still

    // --- Parameters. One that doesn't exist or is of another kind is ignored, with one line in
    // the log for each name. Bools and triggers answer to each other's operations.
    void setBool(std::string_view name, bool value);
    void setInt(std::string_view name, int value);
    void setFloat(std::string_view name, float value);
    /// Waits until a transition takes it.
    void setTrigger(std::string_view name);
    void clearTrigger(std::string_view name);
    bool getBool(std::string_view name) const;
    int getInt(std::string_view name) const;
    float getFloat(std::string_view name) const;
    const std::vector<AnimatorParameter>& parameters() const;

    // --- States. Times are normalised: 0 at the start of the clip, 1 at its end.
    /// At once, from its start, in the first layer that has it.
    void play(std::string_view state);
    /// Called again and again, it holds the state's pose: only events between the times that are
    /// set are fired, backwards, too.
    void playAt(std::string_view state, float time, int layer = anyLayer);
    void crossFade(std::string_view state, float seconds, int layer = anyLayer, float time = 0);

    std::string_view currentState(int layer = 0) const;
    bool isPlaying(std::string_view state, int layer = 0) const {
        return currentState(layer) == state;
    }
    /// Whole parts count the loops.
    float stateTime(int layer = 0) const;
    /// A clip that plays now is going to make this call.
    bool willCall(std::string_view operation) const;
    /// The state before is still fading out.
    bool isInTransition(int layer = 0) const;
    void setLayerWeight(int layer, float weight);

    /// Lays a clip of the data file over all states, in this frame only and without its events.
    /// For timelines.
    void showClip(std::string_view clip, float seconds, float weight);

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Animation;

    /// Reads the data file at first use, also on an object that is off.
    AnimatorPlay& ready() const;
    /// None, after saying so, when it is missing or of another kind.
    float* parameter(std::string_view name, AnimatorParameter::Kind kind) const;
    /// -1 when there is no such state.
    int layerWith(std::string_view state, int layer) const;
    void enter(std::string_view state, float time, int layer, float blend);
    void logOnce(std::string_view name, std::string_view what) const;

    mutable std::unique_ptr<AnimatorPlay> running;
    mutable std::vector<std::string> logged;
};
