#pragma once
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/input/input.h"

union SDL_Event;

/// Keyboard, mouse, pads and touch screen. Watches SDL's event queue, which the window empties, and
/// forwards the events once a frame.
class MachineDevices {
public:
    explicit MachineDevices(Input& input);
    ~MachineDevices();
    MachineDevices(const MachineDevices&) = delete;

    /// Whether there is a window to get events from.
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
    std::mutex mutex;  // pad events may come from another thread
    std::vector<SDL_Event> seen, taken;
    std::unordered_map<std::int32_t, Ref<Pad>> pads;
    std::unordered_map<std::int64_t, int> fingers;  // their small numbers
};
