#pragma once
#include "engine/engine.h"

/// The base of every enemy's brain.
class AI_Brain : public Component {
public:
    static inline bool brainsPaused = false;

    /// By the Damageable on its object; false without one.
    bool IsAlive() const;
};

/// The brains that are switched off while the camera is far away.
class AI_Master {
public:
    static inline std::vector<Ref<AI_Brain>> brainList;
    static void Clear();
};
