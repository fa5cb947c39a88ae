/*
 * Creates tiny objects that use the shaders and materials of a fight, keeps them near the player
 * and removes them after a few frames. onStart fills the object with children through show, and
 * onFrame moves them along and counts down. Destroying the parent ends the whole set.
 */
#include "game/effects/shader_warm_up.h"

#include "engine/render/mesh_renderer.h"
#include "engine/render/shapes.h"
#include "game/actors/player_global.h"

COMPONENT(ShaderWarmUp, Component)

static constexpr float unseen = 1e-3f;

void ShaderWarmUp::onStart() {
    static bool isWarm = false;
    // The flag is static and is never reset, so a second instance destroys itself before it has
    // created anything.
    if (std::exchange(isWarm, true)) return object().destroy();
    // Meshes with many triangles have programs of their own.
    const Mesh few = Mesh::make(shapes::box(Vec3(1))), many = Mesh::make(shapes::sphere(1, 48));
    for (const char* shader : {"slash", "wire", "cut", "flare", "splat", "smoke", "glow", "blade",
                               "summoning", "shock_ring", "veil"})
        show(Material::make(shader), few);
    for (const char* shader : {"glow", "splat"})  // arrows, and many marks at once
        show(Material::make(shader), many);
    for (const char* material :
         {"spark", "dust", "mist", "blood", "glow_bits", "flare", "lightning"})
        show(Material::find(material), few);
    // Both values on both meshes make four objects, as each pairing is shown separately.
    for (const char* value : {"_DissolveAmount", "_Blend"})
        for (const Mesh& mesh : {few, many}) show(Material::make("standard"), mesh, value);
    // Who is hit, and who dies.
    for (const char* value : {"_Blend", "_DissolveAmount"}) {
        const Ref<SceneObject> fighter = spawn(templates::find("grunt_figure"), &object());
        fighter->setLocalScale(Vec3(unseen));
        const Ref<SkinnedMeshRenderer> body = fighter->get<SkinnedMeshRenderer>();
        // Like the scale, the value is 0.001: tiny, but not zero.
        body->properties.set(value, unseen);
    }
}

void ShaderWarmUp::show(const Material& material, const Mesh& mesh, const char* value) {
    SceneObject& one = createObject("Warm", &object());
    one.setLocalScale(Vec3(unseen));
    MeshRenderer& shown = one.add<MeshRenderer>();
    shown.mesh = mesh;
    shown.setMaterial(material);
    if (value) shown.properties.set(value, unseen);
}

void ShaderWarmUp::onFrame() {
    if (PlayerGlobal::instance)
        object().setPosition(PlayerGlobal::instance->object().position() + axis::up);
    const bool hasArrived = Clock::timeScale() > 0;  // the camera is here, too
    // While time stands still the left side is false and the count isn't touched. Once it runs,
    // three frames pass with 3, 2 and 1 left, and the fourth destroys the object.
    if (hasArrived && framesLeft-- == 0) object().destroy();
}
