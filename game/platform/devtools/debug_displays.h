#pragma once
#include <deque>

#include "engine/engine.h"

/// How long a frame takes, and how it is drawn.
class FPSDisplay : public Component {
public:
    float deltaTime = 0;  // seconds, smoothed

    void onFrame() override;
};

/// The last lines that somebody wanted to see over the picture.
class DebugText : public Component {
public:
    static inline Ref<DebugText> instance;
    static constexpr std::size_t mostLines = 8;

    std::deque<std::string> strings;

    static void Print(const std::string& line);

    void onCreate() override {
        if (!instance) instance = this;  // else it goes with a second console
    }
    void onLateFrame() override;
};

/// Lights up as many of its pictures as the player has of an item.
class StatDebug : public Component {
public:
    std::string id;

    void onFrame() override;
};

/// Lamps for what keeps the player's hands still: anything, a talk, a cutscene.
class DebugLocks : public Component {
public:
    std::vector<Ref<SceneObject>> locks;

    void onStart() override;
    void onFrame() override;
};

/// Switches an object with the key K.
class DebugScript : public Component {
public:
    Ref<SceneObject> obj;

    void onFrame() override;
};
