/*
 * Enters drawables in the scenery while they are in the world, reads and prints their material
 * lists, and gives a drawable its own copy of a shared material on request. That copy replaces the
 * shared one in `materials`, so whoever reads the list gets it without asking.
 */
#include "engine/render/drawable.h"

#include "engine/render/resources.h"
#include "engine/render/scenery.h"
#include "engine/render/shader.h"

COMPONENT(Drawable, Component, FIELDS(materials, shadowCasting, drawDistance, takesDecals))

const Material& MaterialList::operator[](std::size_t part) const {
    static const Material none;
    return all.empty() ? none : all[std::min(part, all.size() - 1)];
}

void FieldTraits<MaterialList>::read(MaterialList& field, const Json& from, FieldSource& source) {
    if (from.isList()) return FieldTraits<std::vector<Material>>::read(field.all, from, source);
    field.all.resize(1);
    FieldTraits<Material>::read(field.all[0], from, source);
}

void FieldTraits<MaterialList>::print(const MaterialList& field, std::string& to) {
    if (field.all.size() == 1) return FieldTraits<Material>::print(field.all[0], to);
    FieldTraits<std::vector<Material>>::print(field.all, to);
}

void Drawable::joinWorld() { scenery().add(*this); }
void Drawable::leaveWorld() { scenery().remove(*this); }

Material Drawable::ownMaterial(std::size_t part) {
    const bool isFirstCall = own.size() <= part;
    if (isFirstCall) own.resize(part + 1);
    if (!materials[part]) {
        if (isFirstCall) logError(path(), ": has no material to make its own one from");
        return {};
    }
    // A copy still in use is returned again. If `materials` was replaced since, the handles differ
    // and the new shared material is copied.
    if (own[part] && own[part] == materials[part]) return own[part];
    while (materials.all.size() <= part) materials.all.push_back(materials.all.back());
    return materials.all[part] = own[part] = materials[part].copy();
}

void Drawable::checkProperties() {
    const auto& given = properties.all();
    if (given.size() == checkedProperties) return;
    // Looks only at properties added since the last check. If the block shrank from 5 to 3, the
    // loop starts at 3, does nothing, and 3 becomes the new count.
    for (std::size_t i = std::min(checkedProperties, given.size()); i < given.size(); ++i) {
        const auto knowsIt = [&](const Material& one) { return one.knows(given[i].name); };
        if (materials[0] && std::none_of(materials.all.begin(), materials.all.end(), knowsIt))
            materials[0].get()->shader().expect(given[i].name, object().path());
    }
    checkedProperties = given.size();
}
