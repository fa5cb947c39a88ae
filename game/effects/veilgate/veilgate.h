#pragma once
#include "engine/engine.h"

class Drawable;
class Light;
class LineRenderer;

/// One of the great doors. The nearer the camera comes, the more the level's light gives way to the
/// door's own, and the world around it to blackness.
class Veilgate : public Component {
public:
    float maxDistance = 20, minDistance = 8;  // where it begins, and where it is complete
    Colour ambientColor = Colour::black;
    Ref<Light> mainLight;  // the level's
    float endLightIntensity = 0;
    Ref<Light> veilgateLight;
    Ref<Drawable> boxMesh;  // of the blackness around it
    Colour boxColor = Colour::black;

    void onFrame() override;
    void onDisable() override;

private:
    void begin();
    void end();
    void showBox(float alpha);

    bool active = false;
    Colour ambientStartColor, shownAmbient;
    float startLightIntensity = 0;
};

/// A crack in the air: an upright line that changes again and again.
class VeilgateCracked : public Component {
public:
    float height = 6;
    int maxPoints = 10;
    float rangeMax = 0.8f;    // how far a point strays, where the curve is 1
    Curve curve;              // from its foot to its top
    float updateFreq = 0.1f;  // seconds

    void onStart() override;
    void onFrame() override;

private:
    Ref<LineRenderer> lines;
    float timer = 0;
};

/// The moment in which a door opens: only its own light is left.
class VeilgateOpener : public Component {
public:
    std::vector<Ref<Light>> lights;  // that go out

    void Trigger();

    void onStart() override;

private:
    Ref<Light> thisLight;
};
