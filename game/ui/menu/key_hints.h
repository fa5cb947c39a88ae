#pragma once
#include "engine/engine.h"

/// Hides the text on its object, which names keys, from players who touch the screen.
class KeyHints : public Component {
public:
    void onFrame() override;

private:
    static inline bool isTouched = false;  // in all menus
};
