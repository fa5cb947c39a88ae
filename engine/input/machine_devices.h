#pragma once
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/input/input.h"

union SDL_Event;

/// Keyboard, mouse, pads and touch screen of this machine. The window takes the events out of the
/// system's queue; this looks on and passes them on when the frame's turn has come.
class MachineDevices {
public:
    explicit MachineDevices(Input& input);
    ~MachineDevices();
    MachineDevices(const MachineDevices&) = delete;

    /// Whether there is a window whose events could be heard.
    static bool areThere();
    static bool hasTouchScreen();
    void passOn();

private:
    static int see(void* self, SDL_Event* event);
    void passOn(const SDL_Event& event);
    void passOnFinger(const SDL_Event& event);
    void passOnMouse(const SDL_Event& event);
    void plugIn(int index);
    struct Pad;
    static void moveAxis(Pad& pad, int axis, float value);
    void letGoOfAll();

    Input& input;
    std::mutex mutex;  // the system may tell of pads on a thread of its own
    std::vector<SDL_Event> seen, taken;
    std::unordered_map<std::int32_t, Ref<Pad>> pads;
    std::unordered_map<std::int64_t, int> fingers;  // their small numbers
};
