/*
 * Gives the draw list plain meshes at their object's transform and skinned ones with a matrix for
 * each bone. Bones are looked up by name and kept until the mesh or the root bone changes; pose()
 * combines them with the bind pose, and drawing and baking both start from its matrices.
 */
#include "engine/render/mesh_renderer.h"

#include "engine/render/draw_list.h"

COMPONENT(MeshRenderer, Drawable, FIELDS(mesh))
COMPONENT(SkinnedMeshRenderer, Drawable, FIELDS(mesh, rootBone))

namespace {

// The box around the turned box: each axis adds its absolute share to the reach. A unit cube
// turned by 45 degrees about y reaches 0.707 along x and z.
Bounds moved(const Bounds& box, const Mat4& matrix) {
    const Vec3 centre = Vec3(matrix * Vec4(box.centre(), 1)), half = box.size() * 0.5f;
    const Vec3 reach = glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y +
                       glm::abs(Vec3(matrix[2])) * half.z;
    return {centre - reach, centre + reach};
}

/// None when nothing below has the name.
SceneObject* findBelow(SceneObject& top, std::string_view name) {
    // The top itself counts. With equal names, the first one found depth first wins.
    if (top.name == name) return &top;
    for (SceneObject& child : top.children())
        if (SceneObject* found = findBelow(child, name)) return found;
    return nullptr;
}

}  // namespace

Bounds MeshRenderer::bounds() const { return moved(mesh.bounds(), object().toWorld()); }

void MeshRenderer::draw(DrawList& to) const { to.addMesh(*this, mesh, object().toWorld()); }

// --- Skinned

const std::vector<Ref<SceneObject>>& SkinnedMeshRenderer::bones() const {
    // Not looked up again when the hierarchy changes, so detached bones stay bound.
    if (boundMesh != mesh || boundRoot != rootBone) findBones();
    return found;
}

void SkinnedMeshRenderer::findBones() const {
    boundMesh = mesh;
    boundRoot = rootBone;
    found.clear();
    const auto& wanted = mesh.data().bones;
    SceneObject* top = rootBone ? rootBone.get() : &object();
    const auto isHere = [&](const MeshData::Bone& bone) {
        return !bone.name.empty() && findBelow(*top, bone.name);
    };
    // Goes one level up only if not a single named bone is found below the own object.
    if (!rootBone && top->parent() && std::none_of(wanted.begin(), wanted.end(), isHere))
        top = top->parent();
    std::string missing;
    for (const MeshData::Bone& bone : wanted) {
        // A missing bone still takes its place as an empty entry: `found` has to match the mesh's
        // bones by index.
        found.push_back(bone.name.empty() ? top : findBelow(*top, bone.name));
        if (!found.back()) missing += (missing.empty() ? "" : ", ") + bone.name;
    }
    if (!missing.empty())
        logError(path(), ": no object below ", top->path(), " for the bones ", missing);
}

void SkinnedMeshRenderer::pose(std::vector<Mat4>& to) const {
    to.clear();
    const auto& objects = bones();
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const SceneObject& bone = objects[i] ? *objects[i] : object();
        to.push_back(bone.toWorld() * mesh.data().bones[i].fromMesh);
    }
    // A mesh without bones still needs a matrix, since points follow bone 0 by default.
    if (to.empty()) to.push_back(object().toWorld());
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (ownBounds) return moved(*ownBounds, object().toWorld());
    const auto& boxes = mesh.boneBounds();
    const auto& objects = bones();
    if (objects.empty()) return moved(mesh.bounds(), object().toWorld());
    std::optional<Bounds> around;
    for (std::size_t i = 0; i < objects.size(); ++i) {
        if (boxes[i].min.x > boxes[i].max.x) continue;  // moves no points
        const SceneObject& bone = objects[i] ? *objects[i] : object();
        const Bounds box = moved(boxes[i], bone.toWorld());
        around ? around->include(box) : void(around = box);
    }
    return around.value_or(Bounds{object().position(), object().position()});
}

void SkinnedMeshRenderer::draw(DrawList& to) const {
    // Keeps its memory between calls and is shared by all skinned renderers, so they can't be
    // drawn from several threads at once.
    static std::vector<Mat4> matrices;
    pose(matrices);
    to.addSkinned(*this, mesh, matrices);
}

Mesh SkinnedMeshRenderer::bake() const {
    MeshData still = mesh.data();
    std::vector<Mat4> matrices;
    pose(matrices);
    // The pose leads to the world; this brings the points back into the object's own space, so the
    // baked mesh can be drawn with the same transform.
    const Mat4 toOwn = glm::inverse(object().toWorld());
    for (Mat4& matrix : matrices) matrix = toOwn * matrix;
    for (std::size_t i = 0; i < still.points.size(); ++i) {
        const MeshData::BoneWeights point =
            i < still.boneWeights.size() ? still.boneWeights[i] : MeshData::BoneWeights{};
        Mat4 sum(0);
        for (std::size_t k = 0; k < 4; ++k)
            if (point.weights[k] > 0) sum += matrices.at(point.bones[k]) * point.weights[k];
        still.points[i] = Vec3(sum * Vec4(still.points[i], 1));
    }
    still.boneWeights.clear();
    still.bones.clear();
    still.computeNormals();
    return Mesh::make(std::move(still));
}
