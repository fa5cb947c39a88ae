#pragma once
#include "engine/engine.h"

class Text;

/// Texts in the level that fade in when the player walks into the trigger, and stay.
class Text3DArea : public Component {
public:
    float timeToShow = 1;  // seconds
    float delay = 0.1f;
    Curve tween;

    void showText() { active = true; }

    void onStart() override;
    void onFrame() override;
    void onTriggerEnter(Collider& other) override;

private:
    std::vector<Ref<Text>> texts;
    bool active = false;
    float timer = 0;  // 0 to 1
};

/// Texts in the level that show while a fight asks for them.
class Text3DAreaTriggered : public Component {
public:
    Curve tween;

    void Trigger();
    void End() { active = false; }

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<Text>> texts;
    bool active = false;
    float alpha = 0;
};
