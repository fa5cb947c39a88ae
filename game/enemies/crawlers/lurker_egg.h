#pragma once
#include "game/actors/damageable_character.h"

/// An egg on a lurker's back. It bursts when it is killed, when the player leans on it, and when its
/// carrier says so; what was in it is thrown out.
class LurkerEgg : public DamageableCharacter {
public:
    Ref<SceneObject> contentsTemplate;  // an AI_Lurker among it joins the fight
    Ref<SceneObject> explodeTemplate;

    bool didExplode = false;

    /// Away from `source`. Only once.
    void Explode(Vec3 source, float modifier);

    void onDeathActions() override;
    void onCollisionEnter(const Collision& collision) override;
    void onCollisionStay(const Collision& collision) override;

private:
    float collideTimer = 0;  // seconds for which the player has touched it
};
