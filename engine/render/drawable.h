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

enum class ShadowCasting { off, on, twoSided, only };  // only: itself it isn't drawn
ENUM_NAMES(ShadowCasting, "off", "on", "twoSided", "only")

/// The base of everything that shows in the picture: MeshRenderer, SkinnedMeshRenderer,
/// LineRenderer, TrailRenderer, ParticleSystem, Decal.
class Drawable : public Component {
public:
    /// Shared with all others that wear them.
    MaterialList materials;
    ShadowCasting shadowCasting = ShadowCasting::on;
    float drawDistance = 0;   // not drawn farther away from the camera; 0: at any distance
    bool takesDecals = true;  // else those that reach it paint only what lies behind

    /// This object's own material: a copy of the shared one, made at the first call. Without any
    /// one line says so, and whatever is set on the answer is lost.
    Material ownMaterial(std::size_t part = 0);
    /// Wears this one instead, shared.
    void setMaterial(Material material) { materials = MaterialList(std::move(material)); }

    /// Values that this object alone gives to the shaders of its materials. They don't make it
    /// more expensive to draw. `properties.merge(block)` takes over a whole block by name.
    PropertyBlock properties;

    /// In the world, as drawn last or, before that, as placed now.
    virtual Bounds bounds() const = 0;
    /// On, enabled, on a layer and at a place that the camera sees.
    bool isSeenBy(const Camera& camera) const;

    /// For the renderer: hands over its triangles.
    virtual void draw(DrawList& to) const = 0;
    /// For the renderer: says which of its properties no shader here has.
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
