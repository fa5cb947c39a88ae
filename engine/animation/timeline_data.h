#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animated_field.h"
#include "engine/animation/timed_rows.h"
#include "engine/animation/timeline.h"

/// A timeline's data file, shared by all timelines that name it. Times are in seconds.
class TimelineData {
public:
    /// Read at first use. A missing or broken file gives one without tracks, after a line in the
    /// log.
    static std::shared_ptr<const TimelineData> find(const std::string& name);
    static void forgetAll();

    /// A clip of the bound object's animator.
    struct ClipSpan {
        float at = 0;
        float length = 0;  // none: up to the next one
        std::string clip;
        float blend = 0.2f;  // in and out
    };
    struct Shot {
        float at = 0;
        std::string camera;
        float blend = 0;  // on the way from the shot before; none: a cut
    };
    struct FieldLine {
        AnimatedField field;
        KeyLine line;
    };
    struct Track {
        std::string name;
        TrackKind kind = TrackKind::signals;
        std::string tag;
        std::string object = ".";  // none: the game binds it later
        bool muted = false;
        std::vector<ClipSpan> clips;
        std::vector<Shot> shots;
        std::vector<Vec2> spans;  // from, to: the object is on
        std::vector<FieldLine> lines;
    };
    struct Signal {
        TimedCall call;
        std::size_t track;
    };

    float duration = 0;
    std::vector<Track> tracks;
    std::vector<Signal> signals;  // of all tracks, in the order of their times
};
