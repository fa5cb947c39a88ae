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

/// Everything on the object and below it acts only while the player is near.
class ScriptGroup : public Component {
public:
    float radius = 10;
    float tickRate = 0.5f;  // seconds between two looks

    void onStart() override;
    void onStep() override;

protected:
    virtual void findScripts();
    std::vector<Ref<Component>> scripts;

private:
    float timer = 0;
};
