#pragma once
#include "engine/engine.h"

class AspectFitter;
class Rectangle;
class Text;

/// Puts borders beside the picture on very long screens.
class BorderControl : public Component {
public:
    bool limitAspect = false;
    Ref<SceneObject> borders;
    std::vector<Ref<AspectFitter>> aspectFitter;
    bool isLimiting = false;

    static float getAspect();
    void onFrame() override;

private:
    void limit(bool on);
};

/// Gives the columns of a table their share of its width.
class UIFixColumnWidth : public Component {
public:
    std::vector<float> columnWidthPercent;
    std::vector<Ref<Rectangle>> columns;
    void onLateFrame() override;
};

/// An arrow that nudges to its left.
class UIArrow : public Component {
public:
    Curve curve;
    float distance = 5;
    float speed = 0.8f;  // nudges a second
    Vec3 startPos{0};
    float tween = 0;
    void onStart() override;
    void onFrame() override;
};

class Tooltip : public Component {
public:
    Ref<Text> textLine1, textLine2;
    void SetLine1(const std::string& line);
    void SetLine2(const std::string& line);
};
