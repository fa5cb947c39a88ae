#pragma once
#include "engine/engine.h"

/// Light that runs over a character's surface.
class Shine : public Component {
public:
    float cracked = 0;  // 0 to 1

    void SetCracked(float c) { cracked = c; }
};
