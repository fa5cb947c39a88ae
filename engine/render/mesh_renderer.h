#pragma once
#include <optional>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

/// Shows a mesh at its object's place.
class MeshRenderer : public Drawable {
public:
    Mesh mesh;

    Bounds bounds() const override;
    void draw(DrawList& to) const override;
};

/// Shows a mesh that follows bones: the objects below `rootBone` that have the names of the mesh's
/// bones. Without a root bone they are looked for below the own object, then beside it. Bones may
/// be moved, detached and put back at any time.
class SkinnedMeshRenderer : public Drawable {
public:
    Mesh mesh;
    Ref<SceneObject> rootBone;
    /// In the own object's space, for meshes that leave their bones behind; none: follows them.
    std::optional<Bounds> ownBounds;

    SkinnedMeshRenderer() { takesDecals = false; }

    /// None where the mesh has a bone that no object stands for.
    const std::vector<Ref<SceneObject>>& bones() const;
    /// The shape in its present pose, in the own object's space.
    Mesh bake() const;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

protected:
    /// Its bones may go elsewhere before the first picture.
    void joinWorld() override {
        Drawable::joinWorld();
        bones();
    }

private:
    void findBones() const;
    /// From the mesh's space to the world, one for each bone.
    void pose(std::vector<Mat4>& to) const;
    mutable Mesh boundMesh;
    mutable Ref<SceneObject> boundRoot;
    mutable std::vector<Ref<SceneObject>> found;
};
