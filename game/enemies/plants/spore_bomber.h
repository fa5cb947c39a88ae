#pragma once
#include "game/actors/damageable_character.h"

class Animator;

/// A growth that nothing can kill. Who strikes it from nearby gets a spore thrown at him.
class SporeBomber : public DamageableCharacter {
public:
    // --- Set by the template
    Ref<SceneObject> sporePrefab;           // with a HurlSpore
    float fadeInTime = 1, fadeOutTime = 1;  // seconds in which it glows up, and cools down

    float fade = 0;      // how much it glows
    bool angry = false;  // makes a spore ready

    bool ReceiveDamage(const Hit& hit) override;
    void Anim_ShootSpore();  // told by its clip

    void onStart() override;
    void onFrame() override;

private:
    std::vector<Ref<Drawable>> renderers;
    Ref<Animator> anim;
};
