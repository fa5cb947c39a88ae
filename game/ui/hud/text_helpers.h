#pragma once
#include "engine/engine.h"
#include "engine/render/material.h"

class Text;

/// Narrows an element on screens that are closer to a square.
class UISquishAspectMobile : public Component {
public:
    float aspectThreshold1 = 0.68f, aspectThreshold2 = 0.55f;  // height by width

    void onCreate() override;
};

/// Gives a material new random numbers every few frames.
class TextNoise : public Component {
public:
    Material mat;
    int frameCount = 0;

    void onFrame() override;

private:
    int counter = 0;
};

/// Keeps the name on a door in the current language's font for names.
class OverrideShortcutDoorFont : public Component {
public:
    Ref<Text> text;

    void onFrame() override;
};
