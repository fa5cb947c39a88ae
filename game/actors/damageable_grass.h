#pragma once
#include "engine/render/mesh.h"
#include "game/actors/damageable.h"

/// Marks what a blade may cut.
class Slashable : public Component {};

/// A tuft of grass that can be mown once. Blades cut it if it is Slashable; whoever else wants it
/// cut calls it.
class DamageableGrass : public Component {
public:
    // Set by the scene.
    Mesh replaceMesh;            // what is left of it
    Ref<SceneObject> particles;  // a template of loose blades, each with a body

    virtual bool ReceiveDamage(Vec3 originPos, Vec3 hitPos, Damageable::DamageType type,
                               float hitForce);
};
