#pragma once
#include "engine/engine.h"

/// How fast game time runs: as slowly as anybody wants who is still there.
class GameTime {
public:
    /// While nobody slows it; 1 is normal.
    static void SetScale(float value);
    /// 1 lets go.
    static void Slow(Component& by, float scale);
    /// Game time and the physics stand still until everybody who holds them has let go or is gone.
    static void Hold(Component& by) { Slow(by, 0); }
    static void Release(Component& by) { Slow(by, 1); }
    /// Once a frame: who slowed it may be gone.
    static void Update();
};
