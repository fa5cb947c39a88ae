/*
 * Merges the level's still mesh colliders, on creation, into one collider for each material name,
 * and names the object that carries it after the material. Two static lookups turn a material name
 * into the sound and the dust that belong to it, with a default when nothing fits. They read the
 * shared `instance`, which stands from onCreate() to onDestroy(); without it both give their
 * default.
 */
#include "game/rooms/environment_mesh_control.h"

#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/ai/ai_master.h"

RECORD(EnvironmentMeshControl::MaterialDefinition, FIELDS(material, soundId, particleId))
COMPONENT(EnvironmentMeshControl, Component,
          FIELDS(materials, defaultSceneAmbientLight, defaultSceneFadeColor, sceneKeyType,
                 defaultSceneDoor, rippleColor))

namespace {

constexpr const char* colliderOnly = "Collider";  // a material for what is felt but not seen

// "Wood (Instance)" becomes "Wood", so that an object's private copy of a material joins the same
// floor as the shared one.
std::string withoutEnding(std::string name) {
    constexpr std::string_view ending = " (Instance)";  // of a material that one object has alone
    if (const auto at = name.find(ending); at != name.npos) name.erase(at, ending.size());
    return name;
}

/// Neither carried by a body nor one of those that the game moves or switches.
bool isStillMesh(const MeshCollider& collider, int worldLayer) {
    // What passes is destroyed after the merging, its triangles fixed in the world. A collider
    // that moves later must fail here, or its shape would stay behind.
    return collider.mesh && !collider.isTrigger && collider.object().layer() == worldLayer &&
           !collider.body() && !collider.object().getInParents<NavMeshCut>();
}

/// Triangles by the name of their material, in the order in which the names came.
using Floors = std::vector<std::pair<std::string, std::shared_ptr<Triangles>>>;

// The triangles sit behind a shared pointer, so the returned reference stays valid when the vector
// grows.
Triangles& floorOf(Floors& floors, const std::string& name) {
    for (auto& [known, triangles] : floors)
        if (known == name) return *triangles;
    return *floors.emplace_back(name, std::make_shared<Triangles>()).second;
}

void sortByMaterial(const MeshCollider& collider, Floors& floors) {
    auto* renderer = collider.object().get<MeshRenderer>();
    for (int part = 0; part < collider.mesh->partCount(); ++part) {
        const Material material = renderer ? renderer->materials[std::size_t(part)] : Material();
        const std::string name = material ? material.name() : "none";
        // Only a material can give this name, so there is a renderer here. It is switched off
        // whole, not just for this part.
        if (name == colliderOnly) renderer->setEnabled(false);
        floorOf(floors, withoutEnding(name))
            .add(*collider.mesh, collider.mesh->part(part), collider.object().toWorld());
    }
}

}  // namespace

void EnvironmentMeshControl::onCreate() {
    instance = this;
    shaderWide::set("_GlobalFadeColor", defaultSceneFadeColor);
    shaderWide::set("_Night", 0.0f);  // a level without a LightNight has none
    GenerateMeshColliders();
}

void EnvironmentMeshControl::onStep() { AI_Master::CheckAll(); }

void EnvironmentMeshControl::onDestroy() {
    if (instance != this) return;
    logInfo("Destroy instance World Mesh Collider");
    instance = nullptr;
}

// An entry fits when its name is part of the floor's: "Wood" fits "WoodWet". The first fit wins,
// so a longer name has to stand before a shorter one that it contains.
std::string EnvironmentMeshControl::GetSoundID(std::string_view materialName) {
    if (instance)
        for (const MaterialDefinition& floor : instance->materials)
            if (floor.material && materialName.find(floor.material.name()) != materialName.npos)
                return floor.soundId;
    return "Stone";
}

std::string EnvironmentMeshControl::GetParticleID(std::string_view materialName) {
    if (instance)
        for (const MaterialDefinition& floor : instance->materials)
            if (floor.material && floor.material.name() == materialName) return floor.particleId;
    return "dust";
}

void EnvironmentMeshControl::GenerateMeshColliders() {
    if (std::exchange(generated, true)) return;
    logInfo("Generate Meshes");
    const int worldLayer = layers::find("World");
    Floors floors;
    for (MeshCollider* collider : world().all<MeshCollider>()) {
        if (!isStillMesh(*collider, worldLayer)) continue;
        sortByMaterial(*collider, floors);
        // Its triangles are in `floors` by now; left on, the same surface would collide twice.
        collider->setEnabled(false);
        collider->destroy();
    }
    for (const auto& [name, mesh] : floors) {
        SceneObject& floor = createObject(name);
        floor.setParent(&object());  // and keeps its place, since the triangles are in the world's
        floor.setLayer(worldLayer);
        floor.add<MeshCollider>(
            [&triangles = mesh](MeshCollider& collider) { collider.mesh = triangles; });
    }
}
