#pragma once
#include <vector>

#include "engine/render/material.h"
#include "engine/scene/scene_object.h"

class Camera;
class DrawList;

/// The materials of something drawn, one for each part of its mesh; the last one serves the rest.
/// In scene data one name or a list of them.
struct MaterialList {
    std::vector<Material> all;

    MaterialList() = default;
    MaterialList(Material one) : all{std::move(one)} {}
    const Material& operator[](std::size_t part) const;
    friend bool operator==(const MaterialList&, const MaterialList&) = default;
};
template <>
struct FieldTraits<MaterialList> {
    static void read(MaterialList& field, const Json& from, FieldSource& source);
    static void print(const MaterialList& field, std::string& to);
};

enum class ShadowCasting { off, on, twoSided, only };  // only: invisible, but casts a shadow
ENUM_NAMES(ShadowCasting, "off", "on", "twoSided", "only")

/// The base of everything that shows in the picture: MeshRenderer, SkinnedMeshRenderer,
/// LineRenderer, TrailRenderer, ParticleSystem, Decal.
class Drawable : public Component {
public:
    /// Shared with all others that use them.
    MaterialList materials;
    ShadowCasting shadowCasting = ShadowCasting::on;
    float drawDistance = 0;   // not drawn farther away from the camera; 0: at any distance
    bool takesDecals = true;  // false for characters: decals don't paint whoever stands in them

    /// This object's own material: a copy of the shared one, made at the first call. An object
    /// without a material logs an error and gets an empty handle.
    Material ownMaterial(std::size_t part = 0);
    /// Replaces all materials by this shared one.
    void setMaterial(Material material) { materials = MaterialList(std::move(material)); }

    /// Shader values of this object alone, which override those of its materials. They need no
    /// extra draw call. `properties.merge(block)` takes over a whole block by name.
    PropertyBlock properties;

    /// In world space.
    virtual Bounds bounds() const = 0;

    /// For the renderer: adds its triangles to the list.
    virtual void draw(DrawList& to) const = 0;
    /// For the renderer: how it stands, and since which frame.
    struct Rest {
        std::uint64_t pose = 0;
        int since = 0;
    };
    mutable Rest rest;
    /// For the renderer: logs properties that no shader of its materials has.
    void checkProperties();

protected:
    void joinWorld() override;
    void leaveWorld() override;

private:
    friend class Scenery;
    std::vector<Material> own;
    std::size_t placeInScenery = 0;
    std::size_t checkedProperties = 0;
};
