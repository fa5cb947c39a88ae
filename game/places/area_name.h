#pragma once
#include "engine/engine.h"

class BaseKey;
class Image;
class Text;

/// The title of an area: fades in when the level starts, stays and fades out, also while time
/// stands still. Where it would hide what a button does, it comes later or goes sooner.
class AreaName : public Component {
public:
    static inline Ref<AreaName> lastShown;

    // Set by the scene, in seconds.
    float delay = 0, fadeInTime = 1, sustainTime = 4, fadeOutTime = 1;
    Ref<BaseKey> key;  // it waits until this is unlocked
    float alpha = 0;

    /// A title is there, or about to come.
    static bool isWriting();
    /// Fades out from now on.
    void ForceStop(float fadeTime);

    void onStart() override;
    void onFrame() override;

private:
    bool hidesPrompt() const;
    void makeWay(float time);
    void fade(float time);
    void show();
    struct Ground {
        Ref<Image> image;
        float alpha;  // when the title is fully there
    };
    std::vector<Ref<Text>> texts;
    std::vector<Ground> grounds;  // behind the texts
    bool done = false;            // fully there, or stopped
    bool makesWay = false;        // for a prompt
    bool loaded = false;
};
