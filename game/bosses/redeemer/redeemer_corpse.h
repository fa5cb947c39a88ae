#pragma once
#include "engine/render/drawable.h"

class BaseKey;
class Body;

/// What is left of the redeemer: it falls to pieces, the pieces dissolve, and then the key on its
/// object is unlocked.
class RedeemerCorpse : public Component {
public:
    std::vector<Ref<Body>> bodies;  // kinematic until they fall
    std::vector<float> dropTime;    // seconds, for each of them
    std::vector<Ref<Drawable>> meshes;
    std::vector<Material> materials;  // that dissolve, for each of the meshes
    float timeScaler = 1;             // 2: falls to pieces half as fast

    void onStart() override;
    void onFrame() override;

private:
    bool dropPieces();
    void startDissolving();

    Ref<BaseKey> completeKey;
    float timer = 0;  // seconds
    float dissolve = -0.1f;
    bool matSwitch = false;
};

/// Lets the redeemer's soul go.
class RedeemerSoul : public Component {
public:
    Ref<SceneObject> soulObject, lightObject;
    Ref<SceneObject> absorber;  // takes its place; off until then

    void Eject();

    void onStart() override;
};
