#pragma once
#include "engine/engine.h"
#include "engine/render/drawable.h"

class AI_Brain;
class Animator;
class Body;
class CharacterMovementControl;
class Damageable;
enum class Frozen : std::uint8_t;

/// Beside any enemy's brain: he moves only while the player looks elsewhere. In the player's view he
/// is stone, which nothing hurts, and goes on from there afterwards.
class AI_Statue : public Component {
public:
    Material statueMaterial;
    bool frozen = false;

    void onStart() override;
    void onFrame() override;

private:
    bool canPlayerSeePoint(Vec3 p) const;
    void freeze();
    void thaw();
    void giveWay();

    Ref<AI_Brain> brain;
    Ref<Animator> anim;
    Ref<CharacterMovementControl> control;
    Ref<Body> body;
    Ref<Damageable> dmg;
    std::vector<Ref<Drawable>> meshes;
    std::vector<MaterialList> baseMaterials;  // as `meshes`
    Vec3 storedVelocity{0};
    Frozen constraints{};  // of the body, while it may move
};
