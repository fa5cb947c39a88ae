#pragma once
#include "engine/engine.h"

class BaseKey;
class Text;

/// The title of an area: fades in when the level starts, stays and fades out, also while time
/// stands still.
class AreaName : public Component {
public:
    static inline Ref<AreaName> lastShown;

    // Set by the scene, in seconds.
    float delay = 0, fadeInTime = 1, sustainTime = 4, fadeOutTime = 1;
    Ref<BaseKey> key;  // it waits until this is unlocked
    float alpha = 0;

    /// Fades out from now on.
    void ForceStop(float fadeTime);

    void onStart() override;
    void onFrame() override;

private:
    void fade(float time);
    void showTexts();
    std::vector<Ref<Text>> texts;
    bool done = false;  // fully there, or stopped
    bool loaded = false;
};
