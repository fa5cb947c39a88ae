#pragma once
#include "engine/engine.h"

class Image;
class Rectangle;
class UIObject;

/// How a menu element opens and closes, in real time. The element hears of the end of a close.
class UITransition : public Component {
public:
    Ref<UIObject> targetScript;  // who asked for the close
    Curve closeCurve, openCurve;
    float closeTime = 0, closeDelay = 0, openTime = 0, openDelay = 0;
    float delayTimer = 0, closeTimer = 0, openTimer = 0;
    float percent = 0;

    /// A running one goes on.
    void Open();
    /// A running one starts again.
    void Close(UIObject* master);
    bool IsClosed() const { return closeTimer <= 0; }

    virtual void init() {}
    virtual void updateOpenTransition();
    virtual void updateCloseTransition();

    void onFrame() override;
};

/// Slides rectangles between their places on the screen and marks outside it.
class UITransition_Mover : public UITransition {
public:
    std::vector<Ref<Rectangle>> objectToMove;
    std::vector<Ref<Rectangle>> offScreenPos;  // in the same order
    std::vector<Vec2> startPos, endPos;
    Colour bgColor{1, 1, 1, 1};
    Ref<Image> bgImg;

    /// Looks up the places again.
    void ForceReInit();
    /// From now on this object is all that moves, to the second mark.
    void MoveOnly(SceneObject& moved);

    void init() override;
    void updateOpenTransition() override;
    void updateCloseTransition() override;
    void onCreate() override;

private:
    void drawBackground();
    bool initialised = false;
};
