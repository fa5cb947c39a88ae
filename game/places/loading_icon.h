#pragma once
#include "engine/engine.h"

class Image;

/// A pulsing icon while a level loads: white over a dark fade, black over a light one.
class LoadingIcon : public Component {
public:
    static inline Ref<LoadingIcon> instance;

    Ref<Image> icon;
    bool show = false;
    Colour iconColor = Colour::white;
    Colour fadeColor;
    Curve sineCurve;
    float sineWave = 0;
    float alpha = 0;
    float sineAlpha = 0;

    static void StartLoading();
    static void EndLoading();
    void setWhite();
    void setBlack();

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void checkColour();
    void draw();
};

/// Lets an object of a scene start a load.
class SceneLoader : public Component {
public:
    std::string sceneName;
    void LoadScene();
};
