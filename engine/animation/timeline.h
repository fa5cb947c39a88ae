#pragma once
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

enum class TimelineEnd { stop, hold, loop };
ENUM_NAMES(TimelineEnd, "stop", "hold", "loop")

enum class TrackKind { animation, signals, camera, onOff, fields };
ENUM_NAMES(TrackKind, "animation", "signals", "camera", "onOff", "fields")

/// The part of a track that the game may change.
struct TimelineTrack {
    std::string name;
    TrackKind kind = TrackKind::signals;
    std::string tag;          // for the game, which may tell tracks apart by it
    bool muted = false;       // has no effect
    Ref<SceneObject> object;  // what it works on; without one it has no effect
};

/// Gives an object of the scene to a name in the timeline's file. Other names are looked for
/// below the timeline's own object, then in its whole scene; "." is the own object.
struct TimelineBinding {
    std::string name;
    Ref<SceneObject> object;
};

/// Plays the tracks of a data file (docs/animation.md) against one clock: clips on animators,
/// operations called by name, camera shots, objects on and off, animated fields.
class Timeline : public Component {
public:
    Timeline();
    ~Timeline() override;

    // Set by the scene.
    std::string data;  // assets/timelines/DATA.json
    bool playWhenOn = false;
    TimelineEnd atEnd = TimelineEnd::stop;  // back at time 0; `hold`: stays at the end
    bool unscaledTime = false;              // goes on while game time stands still
    std::vector<TimelineBinding> bindings;

    /// From the present time. It counts as playing at once; the first effects come with the next
    /// animation phase.
    void play();
    /// Keeps its time.
    void pause();
    /// Back to time 0.
    void stop();
    bool isPlaying() const { return playing; }

    float time() const { return now; }
    /// Fires the signals that are passed over, in order, within this call.
    void setTime(float seconds);
    float duration() const;
    /// Puts everything but signals into the state of the present time, also while not playing.
    void evaluate();

    /// In the order of the file; names, kinds, mute flags and bound objects.
    std::span<TimelineTrack> tracks();
    TimelineTrack* track(std::string_view name);

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Animation;
    struct Play;

    /// Reads the data file at first use, also on an object that is off.
    Play& ready() const;
    SceneObject* named(std::string_view name) const;
    void advance(float seconds);
    void link(std::size_t track);
    /// Each thing once, however often it plays.
    void logOnce(std::string_view what, std::string_view name, SceneObject& near) const;
    /// `lasting`: also what stays as it is without being shown anew in every frame.
    void show(bool lasting);
    /// Answers whether all goes on: a signal may have set the time or stopped the timeline.
    bool fireSignalsUpTo(float time);

    mutable std::unique_ptr<Play> running;
    float now = 0;
    bool playing = false;
};

/// A camera track hands its shots to the component of this kind on its bound object; without one
/// it moves the bound object itself from shot to shot.
class ShotBlender : public Component {
public:
    /// Every frame while the track plays. A shot is any object, its camera part is the blender's
    /// to find. `share` runs from 0 to 1 on the way from one to the other; a cut has no `from`.
    virtual void showShots(SceneObject* from, SceneObject& to, float share) = 0;
    /// The timeline shows no more shots.
    virtual void endShots() = 0;
};
