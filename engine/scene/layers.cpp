/*
 * Keeps one table for the whole program: what the layers are called, which of them pass through
 * each other and which are volumes. Names become bits of a mask here, and bits become names again
 * when a mask is printed. Reading the JSON replaces the whole table, names first, because the
 * other two sections are looked up by name. A mask holds numbers, so one made earlier keeps its
 * bits when the names change.
 */
#include "engine/scene/layers.h"

#include <array>

namespace {

std::array<std::string, layers::count> names{"Default"};
std::array<std::uint32_t, layers::count> apart{};
LayerMask volumes;

}  // namespace

int layers::find(std::string_view name) {
    // An empty name stands for an unused number, so asking for "" gives -1 and not the first free
    // one.
    for (std::size_t i = 0; i < names.size(); ++i)
        if (!name.empty() && names[i] == name) return int(i);
    return -1;
}

const std::string& layers::name(int layer) { return names.at(std::size_t(layer)); }

bool layers::meet(int a, int b) { return meeting(a).has(b); }
// The table holds what does not meet: with layer 2 apart from 3 and 5, apart[2] is 0b101000 and
// all other bits are set here.
LayerMask layers::meeting(int layer) { return LayerMask(~apart[std::size_t(layer)]); }
LayerMask layers::seen() { return LayerMask::all().without(volumes); }

void layers::read(const Json& table) {
    names.fill({});
    apart.fill(0);
    volumes = {};
    for (std::size_t i = 0; i < table["layers"].list().size() && i < names.size(); ++i)
        names[i] = table["layers"].list()[i].toText();
    for (const Json& name : table["volumes"].list()) {
        const int layer = find(name.text());
        if (layer < 0)
            logError("layers.json: volumes: expected the name of a layer, found ", name.dump());
        else
            volumes.bits |= 1u << layer;
    }
    for (const Json& pair : table["apart"].list()) {
        const Json::List& two = pair.list();
        const int a = two.size() == 2 ? find(two[0].text()) : -1;
        const int b = two.size() == 2 ? find(two[1].text()) : -1;
        if (a < 0 || b < 0) {
            logError("layers.json: apart: expected two names of layers, found ", pair.dump());
            continue;
        }
        // Entered both ways, so that meet(a, b) and meet(b, a) agree.
        apart[std::size_t(a)] |= 1u << b;
        apart[std::size_t(b)] |= 1u << a;
    }
}

LayerMask LayerMask::of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (std::string_view name : names) {
        const int layer = layers::find(name);
        if (layer < 0)
            logError("No layer is called \"", name, '"');
        else
            mask.bits |= 1u << layer;
    }
    return mask;
}

void FieldTraits<LayerMask>::read(LayerMask& field, const Json& from, FieldSource& source) {
    if (!from.isList()) return source.wrong("a list of layer names", from);
    // Emptied only once there is a list: anything else leaves the field as it was.
    field = {};
    for (const Json& name : from.list()) {
        const int layer = layers::find(name.text());
        if (layer < 0)
            source.wrong("the name of a layer", name);
        else
            field.bits |= 1u << layer;
    }
}

void FieldTraits<LayerMask>::print(const LayerMask& field, std::string& to) {
    const char* between = "";
    for (int i = 0; i < layers::count; ++i) {
        if (!field.has(i) || layers::name(i).empty()) continue;
        to += between + layers::name(i);
        between = ", ";
    }
}
