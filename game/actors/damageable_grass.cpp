/*
 * Turns a tuft into its mown look at the first hit and sends loose blades flying; the component
 * then destroys itself, so that it is cut only once.
 */
#include "game/actors/damageable_grass.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

COMPONENT(Slashable, Component)
COMPONENT(DamageableGrass, Component, FIELDS(replaceMesh, particles))

bool DamageableGrass::ReceiveDamage(Vec3 originPos, Vec3, Damageable::DamageType, float hitForce) {
    constexpr float speed = 7;
    if (auto* collider = object().get<Collider>()) collider->destroy();
    if (auto* mesh = object().get<MeshRenderer>()) mesh->mesh = replaceMesh;
    destroy();
    const Ref<SceneObject> debris = spawn(particles, object().position(), object().rotation());
    if (!debris) return true;
    for (Body* blade : debris->getAllInChildren<Body>()) {
        // Away from the blow and up at once: a blade level with it gets a way 1.41 long, hence 8.9
        // to 13.9 units a second at hitForce 1.
        const Vec3 way = unit(blade->object().position() - originPos) + axis::up;
        const Vec3 velocity = way * speed * hitForce * chance().range(0.9f, 1.4f);
        blade->setVelocity(velocity);
        blade->setAngularVelocity(velocity);
    }
    return true;
}
