#pragma once
#include <optional>

#include "engine/engine.h"

class Animator;
class Body;
class SkinnedMeshRenderer;

/// Switches off what need not run far from the camera. Its own object stays on and watches.
class RangedActivationCheck : public Component {
public:
    // Set by the scene.
    std::vector<Ref<Component>> scriptList;
    std::vector<Ref<SceneObject>> objectList;
    float range = 0;
    bool cullSkinnedMeshRenderers = false;  // all below the object, too
    bool destroyOnDeactivation = false;     // gone for good instead
    bool useBodyPos = false;                // measures from the first body below

    bool state = true;

    /// From now on others switch it.
    void RemoveMesh(const SkinnedMeshRenderer& mesh);
    void ClearAnimator() { anim = nullptr; }

    void onEnable() override { check(); }
    void onStep() override { check(); }

private:
    void init();
    void check();
    void apply();
    Vec3 place();

    bool didInit = false;
    std::vector<Ref<SkinnedMeshRenderer>> meshes;
    Ref<Animator> anim;
    Ref<Body> body;
    std::optional<Vec3> storedBodyPos;  // where the body was last
};

/// Everything on the object and below it acts only while the player is near.
class ScriptGroup : public Component {
public:
    float radius = 10;
    float tickRate = 0.5f;  // seconds between two looks

    void onStart() override;
    void onStep() override;

protected:
    virtual void findScripts();
    std::vector<Ref<Component>> scripts;

private:
    float timer = 0;
};
