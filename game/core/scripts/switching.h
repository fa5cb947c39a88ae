#pragma once
#include "engine/engine.h"

class Drawable;

// Small components that switch others, or remove their object.

class TimedDelete : public Component {
public:
    float timer = 0;  // seconds

    void onFrame() override;
};

/// Shows in the game what is hidden while a level is built.
class ActivateOnPlay : public Component {
public:
    std::vector<Ref<Drawable>> scripts;

    void onCreate() override;
};
