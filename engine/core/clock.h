#pragma once
#include <algorithm>
#include <cmath>

/// Game time. Scaled time stands still at scale 0; unscaled time always runs.
class Clock {
public:
    static constexpr float stepTime = 0.02f;
    static constexpr float longestFrame = 1.0f / 3.0f;  // seconds; what is longer is cut

    /// Scaled seconds of this frame; inside a step hook the step time.
    static float frameTime() { return inStep ? stepTime : frame; }
    static float unscaledFrameTime() { return inStep ? stepTime : unscaledFrame; }
    /// Scaled seconds since the start; inside a step that step's own time.
    static float time() { return float(inStep ? stepNow : now); }
    /// The same, from 0 again after each period: as fine after days as at the start.
    static float time(double period) { return float(std::fmod(inStep ? stepNow : now, period)); }
    static float unscaledTime() { return float(unscaledNow); }
    static int frameCount() { return frames; }
    /// The part of a step that has passed since the latest one, 0 to 1: for what is drawn between
    /// two steps.
    static float stepProgress() { return progress; }

    /// Game seconds in a real one, 0 to 100.
    static float timeScale() { return scale; }
    static void setTimeScale(float newScale) {
        scale = newScale > 0 ? std::min(newScale, fastest) : 0;
    }

private:
    friend class World;
    static constexpr float fastest = 100;  // a frame must not ask for endless steps
    static inline float scale = 1, frame = 0, unscaledFrame = 0, progress = 0;
    static inline double now = 0, stepNow = 0, unscaledNow = 0;
    static inline int frames = 0;
    static inline bool inStep = false;
};

/// Takes the passed time off a timer that runs, which is one above 0. True once, when it runs out.
inline bool countDown(float& timer, float time) {
    if (!(timer > 0)) return false;
    timer = timer > time ? timer - time : 0;
    return timer == 0;
}
