/*
 * Two components rebuild what lies below their own object. One strips joints, sphere colliders and
 * bodies from its tree, then walks down it and ties every object to its parent's new body by a
 * cone joint. The other gathers enabled meshes of a single material into one mesh per material, in
 * its own space, and switches the sources off.
 */
#include "game/world/plan/set_up.h"

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/render/mesh_renderer.h"

COMPONENT(Tentacle, Component, FIELDS(rootBody, radius) CALLS(Generate, RemoveOld))
COMPONENT(MeshMergeMaster, Component, CALLS(Generate))

// --- Tentacle

void Tentacle::RemoveOld() {
    // Takes away also what Generate didn't make, so that a second run doesn't double anything.
    for (Joint* one : object().getAllInChildren<Joint>(true)) one->destroy();
    for (SphereCollider* one : object().getAllInChildren<SphereCollider>(true)) one->destroy();
    for (Body* one : object().getAllInChildren<Body>(true)) one->destroy();
}

void Tentacle::Generate() {
    RemoveOld();
    hang(object(), rootBody.get());
}

void Tentacle::hang(SceneObject& piece, Body* on) const {
    constexpr float swing = 50, airDrag = 0.4f;
    Body& body = piece.add<Body>([](Body& made) { made.drag = made.turnDrag = airDrag; });
    piece.add<SphereCollider>([&](SphereCollider& ball) { ball.radius = radius; });
    piece.add<ConeJoint>([&](ConeJoint& joint) {
        joint.connectedBody = on;
        joint.axis = axis::up;
        joint.swing = swing;
    });
    // For a chain A, B, C this gives A on rootBody, B on A and C on B; siblings share one body to
    // hang on.
    for (SceneObject& below : piece.children()) hang(below, &body);
}

// --- MeshMergeMaster

void MeshMergeMaster::Generate() {
    const Mat4 toOwn = glm::inverse(object().toWorld());
    std::vector<std::pair<Material, MeshData>> merged;
    for (MeshRenderer* one : object().getAllInChildren<MeshRenderer>()) {
        const bool isPlain =
            one->mesh && one->materials.all.size() == 1 && one->mesh.data().partCount() <= 1;
        // Sources merged by an earlier run are disabled, so they don't count twice.
        if (!isPlain || !one->isEnabled()) continue;
        MeshData shape = one->mesh.data();
        shape.transform(toOwn * one->object().toWorld());
        const Material& material = one->materials[0];
        auto same = std::find_if(merged.begin(), merged.end(),
                                 [&](const auto& group) { return group.first == material; });
        // The insertion may move the vector's storage, so the iterator is taken from its result.
        if (same == merged.end()) same = merged.insert(merged.end(), {material, MeshData()});
        same->second.add(shape);
        one->setEnabled(false);
    }
    for (auto& [material, shape] : merged)
        createObject("Merged", &object()).add<MeshRenderer>([&](MeshRenderer& made) {
            made.mesh = Mesh::make(std::move(shape));
            made.materials = MaterialList(material);
        });
    logInfo(object().path(), ": merged into ", int(merged.size()), " meshes");
}
