#pragma once
#include <optional>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

/// Draws a mesh at its object's transform.
class MeshRenderer : public Drawable {
public:
    Mesh mesh;

    Bounds bounds() const override;
    void draw(DrawList& to) const override;
};

/// Draws a skinned mesh. Its bones are the objects below `rootBone` that have the names of the
/// mesh's bones. Without a root bone they are looked for below the own object, then beside it.
/// Bones may be moved, detached and put back at any time.
class SkinnedMeshRenderer : public Drawable {
public:
    Mesh mesh;
    Ref<SceneObject> rootBone;
    /// In object space; none: computed from the bones.
    std::optional<Bounds> ownBounds;

    SkinnedMeshRenderer() { takesDecals = false; }

    /// One for each bone of the mesh; empty where no object has its name.
    const std::vector<Ref<SceneObject>>& bones() const;
    /// A static mesh of the current pose, in object space.
    Mesh bake() const;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

protected:
    /// Looks the bones up at once: they may be detached before the first frame.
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
