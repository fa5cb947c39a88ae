#pragma once
#include "engine/engine.h"

class BaseKey;
class Body;
class FrogSeptre;
class FrogTile;
class MeshRenderer;
class ParticleSystem;
class TemporaryParticles;
class WaterEdgeGenerator;

/// Lets the water heave after something heavy has fallen into it.
class WaterSmasher : public Component {
public:
    // Set by the scene.
    Ref<MeshRenderer> mesh;  // the water
    Curve curve;             // from calm, 0, to the blow, 1
    float baseStrength = 6, baseSpeed = 4;
    float highStrength = 0, highSpeed = 0;  // added at full power
    float revertTime = 1;                   // seconds

    void Smash(float newPower);

    void onFrame() override;

private:
    float timer = 0;  // 1 to 0
    float power = 0;
};

/// The floating floor on which the frogs fight, made of tiles. The fat frog lifts it at one side and
/// lets it fall; whoever drowns comes back on one of its tiles.
class FrogFloorHinge : public Component {
public:
    // --- Set by the scene
    Ref<SceneObject> tileRoot;     // all tiles are below it
    Ref<SceneObject> upTransform;  // where it is lifted to
    Vec3 upRotationEuler{0};
    Curve movingUpCurve;
    float liftTime = 1, dropTime = 0.5f;  // seconds
    float slideSpeed = 0;  // units a second in which the player would slide down an upright floor
    std::vector<Ref<ParticleSystem>> burstParticles;
    std::vector<Ref<TemporaryParticles>> dripParticles;  // as it hangs in the air
    std::vector<Ref<TemporaryParticles>> dustParticles;  // as a tile is sucked away, after it
    Ref<SceneObject> waterRim;                           // the foam around it
    Curve returnCurve;                                   // of the way back after a push
    float timeToReturnFully = 2;                         // seconds
    Ref<BaseKey> fightKey;  // shuts the way in: until the frog is dead, all water leads back here

    std::vector<Ref<FrogTile>> tiles;

    /// One of the tiles that are there goes into the mouth.
    void SuckRandomTile(SceneObject* mouth);
    void LiftUp();
    void Drop();
    /// Slides over the water, and comes back after a while. `spin` in degrees a second.
    void Push(Vec3 velocity, float spin);
    /// Those closer than `radius` to the point grow again. True when none was missing at all.
    bool RegenerateTiles(Vec3 origin, float radius);
    void RegenerateTiles();
    /// Whether the place lies within its square, whatever the height.
    bool IsBelow(Vec3 place) const;
    void FrogDied();
    void ParticleSlam();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void checkTiles();
    FrogTile* randomTile() const;
    void rise();
    void fall();
    void arrive();
    void followPush();
    void moveTo(float share);
    void closeRim(bool closed);
    void slideDown() const;

    std::vector<Ref<FrogTile>> activeTileList;
    Ref<Body> body;
    Ref<WaterSmasher> smasher;
    Ref<WaterEdgeGenerator> rim;
    Ref<FrogSeptre> sceptre;

    bool isOver = false;  // the fight
    bool up = false;
    float tween = 0;  // of the lift
    Vec3 startPos{0};
    Quat startRotation = noTurn;
    float sine = 0, wobble = 0;  // wobble in degrees

    float waitToReturnTimer = 0, returnTween = 1;
    Vec3 returnStartPos{0};
    Quat returnStartRotation = noTurn;
};
