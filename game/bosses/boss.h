#pragma once
#include "game/actors/damageable.h"
#include "game/ai/boss_brain.h"

/// Keeps a sleeping boss from harm, so that nobody shoots him from outside his arena. Call it in every
/// step until his fight begins.
void guardSleep(Damageable* boss);

/// Call it in every step of a fight: the music runs during the last third of a boss's health, by the
/// audio state "BossHealth".
void tellBossHealth(const Damageable* boss);

/// The same, and the bar on the player's display.
void showBossHealth(const Damageable* boss);
void hideBossHealth();

/// Nobody who has just won dies of what is still in the air.
void clearShots();

/// A part of a boss whose every hit is the last one.
class WeakSpot : public Damageable {
public:
    Ref<_BOSS> boss;

    bool ReceiveDamage(const Hit& hit) override;
};

/// Announces a boss: his name trembles on the screen, and the screen with it.
class BossText : public Component {
public:
    Ref<SceneObject> textObj;
    float shakeIntensity = 0;
    float textShakeIntensity = 0;  // thousandths of the picture's size
    SoundName titleEvent{"BossText"};

    void onStart() override;
    void onFrame() override;

private:
    bool active = false;
    Vec3 basePosition{0};
};
