#pragma once
#include "engine/render/drawable.h"

class GameRoom;

/// Ringing circles around the player, who is slow as long as they hold him. Whoever presses "Dodge" and
/// "Attack" fast enough breaks them.
class SilenceEffect : public Component {
public:
    // --- Set by the template, or by whoever makes it
    std::vector<Ref<Drawable>> rings;  // up to three
    Colour color = Colour::white;
    float timeToLock = 0.8f;  // seconds

    void Unlock();
    bool IsLocked() const { return locked; }

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDisable() override;

private:
    void dimRoom(float share);
    void ring(float time);
    void showRings() const;
    void pulse();

    Ref<GameRoom> room;                                      // in which he is held
    static constexpr float scales[] = {0.45f, 0.25f, 0.4f};  // of each ring once it has formed
    float tween[std::size(scales)] = {};
    bool locked = true;
    float angle = 0;
    float killTimer = 0;                               // seconds since they were broken
    float breakValue = 0;                              // above 1 they break
    float scalePulse = 0, useScalePulse = 0;           // of the latest press
    float chromaticSine = 0, chromaticSineSpeed = 45;  // the picture trembles, less and less
    float chromaticIntensity = 0.5f, chromaticValue = 1;
};
