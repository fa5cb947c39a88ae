#pragma once
#include "engine/engine.h"

class Animator;
class Drawable;

/// A greedy chest. Whoever opens it is eaten, and finds himself in the arena in its belly.
///
/// The clips of the chest and of its camera say when: assets/animators/avarice_chest.json.
class AvariceChest : public Component {
public:
    // --- Set by the template
    Ref<Animator> cameraAnimator;
    Ref<SceneObject> playerBone;      // in its mouth: carries the player
    Ref<SceneObject> playerStandPos;  // from where it is opened

    // --- Told by the clips
    void Eat();
    void StartZoom();
    void Chomp();

    /// On to the arena.
    void FadeOut();

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onDestroy() override;

private:
    bool isOpened() const;
    void openUp();
    void seatPlayer();
    void carryPlayer();
    void switchPlayer(bool on);

    Ref<Animator> anim;
    bool open = false, eat = false, zoom = false;
    float timer = 0;  // seconds of the zoom into its mouth
    bool startLoadNextScene = false;
};

/// Stands beside the animator of the chest's camera.
class AvariceCam : public Component {
public:
    Ref<AvariceChest> chest;

    void FinishedAnim();
};

/// Lets its mesh glow up when told to.
class AvariceGlow : public Component {
public:
    float speed = 1;  // a second, from 0 to 1

    void Begin() { active = true; }
    void Stop();
    void ForceOn();

    void onStart() override;
    void onFrame() override;

private:
    void show(float power);

    Ref<Drawable> mesh;
    bool active = false;
    float tween = 0;  // 0 to 1; stays as it is after a stop
};
