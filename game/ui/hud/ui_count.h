#pragma once
#include "engine/engine.h"

class Rectangle;
class Text;

/// A counter of souls or seeds. It slides in from below when its value changes or somebody asks for
/// it, and counts towards the new value beside the difference. It also moves while time stands still.
class UICount : public Component {
public:
    static inline std::vector<Ref<UICount>> countList;  // without the local ones

    // Set by the scene.
    std::string id;          // "souls" or "seeds": the inventory keeps it up to date
    bool notGlobal = false;  // within a menu: follows the souls by itself
    Ref<Text> counter;
    Ref<Text> addText;  // the difference
    Ref<Rectangle> moveable;
    float maxOffsetX = -125;  // from one counter to the next when several show

    int realCount = 0;
    float count = 0;  // the number that is shown
    int addCount = 0;
    float showTimer = 0, alphaTimer = 0;  // seconds
    float xOffset = 0;

    /// Shown for `timeToShow` seconds, if that is above 0.
    void UpdateCount(int newCount, float timeToShow);
    void Show(float time);
    /// By the name of the counter's object: "SOULS", "SEEDS".
    static void Show(std::string_view name, float time);
    static void ShowAll(float time);
    static void ForceHideAll();
    void ResetShowTimer(float time) { showTimer = time; }
    bool IsShowing() const { return showTimer > 0; }
    bool IsOffset() const { return std::abs(xOffset) > 1; }
    int GetValue() const { return realCount; }

    void onCreate() override;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;

private:
    void slideIn(float time);
    void placeOffScreen();
    void move(float time);
    void fadeDifference(float time);
    void countOn(float time);
    bool init = false;  // the first value is no difference
    int lastCount = 0;
    float addAlpha = 1;
};
