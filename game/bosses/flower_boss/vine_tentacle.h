#pragma once
#include "engine/render/drawable.h"
#include "game/actors/damageable.h"

class Animator;
class LimbSolver;
class SkinnedMeshRenderer;

/// A tentacle of the flower boss. It beats the ground or digs itself in, as its clips tell it:
/// assets/animators/vine_tentacle.json. While it is dug in, one hit injures it.
class VineTentacle : public Component {
public:
    // --- Set by the template
    Ref<SceneObject> startSegment;  // the first link
    MaterialList injuredMaterial;
    Ref<SceneObject> anchor;  // where its tip digs itself in, while the boss stands on the ground

    bool isRooted = false;
    bool injured = false;

    void StartAttack();
    void StartRoot();
    void EndRoot();
    void GetInjured();
    void UnInjure();
    bool IsRooted() const { return isRooted; }
    bool IsInjured() const { return injured; }
    /// Gives each link a segment and a collider, in place of those that it had.
    void Generate();

    // --- Told by its clips
    void RootImpact();
    void VineSlamImpact();
    void GentleSwing();

    void onStart() override;
    void onStep() override;
    void onFrame() override;

private:
    void trigger(std::string_view name);
    void sound(std::string_view name);
    float height() const;  // of him above the place where it is dug in

    Ref<Animator> anim;
    Ref<SkinnedMeshRenderer> mRend;
    MaterialList baseMaterial;
    Ref<LimbSolver> grip;  // keeps its tip in the ground
    Vec3 digPlace{0};      // of the anchor, as seen from here
    Vec3 rootPlace{0};     // where it has dug itself in
};

/// A link that can be hit.
class TentacleSegment : public Damageable {
public:
    Ref<VineTentacle> parentTentacle;

    bool ReceiveDamage(const Hit& hit) override;
    void onStart() override;
};

/// All tentacles of the boss. They come out one by one, and strike in turn.
class VineTentacleControl : public Component {
public:
    enum class State { Idle, Slamming, Rooting };

    // --- Set by the template
    std::vector<Ref<VineTentacle>> vines;  // off until they come out
    float timeBetweenSlams = 0.7f;         // seconds

    State state = State::Idle;
    int rootCount = 0;

    void StartSlams() { state = State::Slamming; }
    void EndSlams() { state = State::Idle; }
    /// Only the first call counts, until they have come out again.
    void StartRooting();
    void EndRooting();
    void HealVines();
    void IncRootCount() { ++rootCount; }

    int VineCount() const { return int(vines.size()); }
    int GetRootCount() const;
    bool IsFullyRooted() const { return GetRootCount() >= VineCount(); }
    bool AllInjured() const;

    void onStart() override;
    void onStep() override;

private:
    void slam();

    float timer = 0;  // seconds until the next slam
    std::size_t slamIndex = 0;
    std::vector<float> waitValues;  // seconds until each comes out
};
