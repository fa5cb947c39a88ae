#pragma once
#include "engine/engine.h"

/// The base of every enemy's brain.
class AI_Brain : public Component {
public:
    static inline bool brainsPaused = false;

    // Set by the scene.
    bool cullAtRange = false;  // sleeps while the camera is far away
    float cullRange = 0;       // how far; 0: the usual

    /// By the Damageable on its object; false without one.
    bool IsAlive() const;
};

/// The brains that are switched off while the camera is far away.
class AI_Master {
public:
    static inline std::vector<Ref<AI_Brain>> brainList;
    static void Clear();
    /// Once a step: switches their objects by the distance from the camera rig.
    static void CheckAll();
};
