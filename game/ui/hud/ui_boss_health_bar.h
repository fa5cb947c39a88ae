#pragma once
#include "engine/engine.h"

/// The health of a boss, with a second strip that follows a hit after a moment. The fight shows its
/// object.
class UIBossHealthBar : public Component {
public:
    static inline Ref<UIBossHealthBar> instance;

    // Set by the scene.
    Ref<SceneObject> bar, changeBar;
    Vec2 margin{0};
    float hitPauseTime = 0.5f;    // seconds
    float reductionSpeed = 0.5f;  // share of the bar a second

    bool active = true;
    float currentPercent = 1, oldPercent = 1;  // 0 to 1

    void SetPercent(float percent);
    void setActive(bool value);

    void onCreate() override;
    void onFrame() override;

private:
    float waitTimer = 0;
};
