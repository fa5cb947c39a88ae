#pragma once
#include <utility>

#include "engine/input/input.h"

/// A key that acts once however long it is held. Ask it in every frame.
struct KeyPress {
    Key key;
    bool isDown = false;

    bool hasCome() {
        const bool now = input::isPressed(key);
        return !std::exchange(isDown, now) && now;
    }
};
