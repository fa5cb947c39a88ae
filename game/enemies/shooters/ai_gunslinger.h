#pragma once
#include <array>

#include "game/ai/ai_wanderer.h"

class AI_Hunter;
class GenericLaserSight;

/// Six arms, a gun in each. He keeps the player at a distance and circles him. An arm that is about to
/// fire comes out and shows where it aims. He begins with a fan of three shots, goes on with single
/// ones, and reloads on slow feet.
class AI_Gunslinger : public AI_Wanderer {
public:
    enum class ShotType { None, Burst };
    static constexpr std::size_t mostArms = 6;

    // --- Set by the template
    float orbitDistance = 12;            // from the player
    Ref<SceneObject> bulletTemplate;     // a Bullet
    float reloadTime = 0.8f;             // seconds for a shot
    std::vector<Ref<SceneObject>> arms;  // their guns point backwards
    float toleranceDistance = 2;         // so close to a place he is there
    int maxAmmo = 6;                     // as many as he has arms, or fewer
    bool tracking = false;               // arms that are out follow the player

    int ammo = 6;      // shots left: one less when an arm fires
    int armIndex = 6;  // arms that haven't come out yet
    ShotType shotType = ShotType::None;
    bool isReloading = false;

    void startBurst();
    void startReload();
    void endReload();
    void endShot();

    void onStart() override;
    void onStep() override;
    void onLateFrame() override;

private:
    struct Arm {
        bool prep = false;      // out, and about to fire
        float scale = 0;        // fires at 6
        float angleOffset = 0;  // of its shot, degrees
        float startAngle = 0;   // to the player, when it came out
        Ref<GenericLaserSight> laser;
    };

    Vec3 lastSeenPlayer() const;
    float headingToPlayer() const { return heading(lastSeenPlayer() - object().position()); }
    void runAway();
    void circle();
    Vec3 findRunTarget() const;
    void updateShots();
    void prepareShot();
    void moveArm(Arm& arm, SceneObject& gun);
    void fire(Vec3 way);

    std::array<Arm, mostArms> armStates;
    Ref<AI_Hunter> hunter;
    float shootTimer = 2, timePerShot = 2;  // seconds
    float maxSpeed = 0;
    int shotCount = 0;      // left of a burst
    float burstMulti = -1;  // where the next shot of a burst goes: -1, 0, 1
    Vec3 targetRunPoint{0};
    bool otherRunDestination = false;  // a detour, until he is there
};
ENUM_NAMES(AI_Gunslinger::ShotType, "None", "Burst")
