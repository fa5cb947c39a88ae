#pragma once
#include "game/actors/damageable.h"

/// The volume below a pit. The player who falls in loses one health and is back on safe ground
/// behind a short black fade; whoever else falls in is gone.
class DamagePlane : public Component {
public:
    // Set by the scene.
    float fadeOutTime = 0.4f;  // seconds from the fall until he is back
    float pauseTime = 0.2f;    // in black after that
    float fadeInTime = 0.4f;
    std::vector<Ref<SceneObject>> fallingPlatformList;  // are told to "ForceReset"
    std::vector<Ref<SceneObject>> bullSpawnerList;      // "DeathPlaneTriggered"
    Damageable::DamageType enemyDamageType = Damageable::DamageType::Drown;

    void onTriggerStay(Collider& other) override;
    void onDestroy() override;

private:
    bool canCatchPlayer() const;
    Routine catchPlayer();
    Routine wait(float seconds);
    void damage();
    void resetPlatforms() const;
    RoutineHandle fall;  // the one that is being answered
    bool holdsPlayer = false;
};

/// The last resort below a level: whoever falls in dies, and the camera stays behind.
class KillPlane : public Component {
public:
    void onTriggerEnter(Collider& other) override;
};
