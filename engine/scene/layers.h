#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/field.h"

// Objects stand on one of up to 32 layers. Their names and which of them meet in the physics
// are told in assets/layers.json:
//
//     {"layers": ["Default", "World", …],           in the order of their numbers
//      "volumes": ["Rooms", …],                     not seen by rays and the like unless asked for
//      "apart": [["Corpses", "Player"], …]}         pairs that pass through each other

/// A set of layers; written in scene data as a list of names.
struct LayerMask {
    std::uint32_t bits = 0;

    constexpr LayerMask() = default;
    constexpr explicit LayerMask(std::uint32_t bits) : bits(bits) {}
    static constexpr LayerMask all() { return LayerMask(~0u); }
    static LayerMask of(std::initializer_list<std::string_view> names);

    constexpr bool has(int layer) const { return bits >> layer & 1; }
    constexpr LayerMask without(LayerMask other) const { return LayerMask(bits & ~other.bits); }
    friend constexpr bool operator==(LayerMask, LayerMask) = default;
};

namespace layers {
inline constexpr int count = 32;
/// -1 when there is no layer of this name.
int find(std::string_view name);
const std::string& name(int layer);
bool meet(int a, int b);
/// All that this one meets.
LayerMask meeting(int layer);
/// All but the volumes: what physics queries look at by default.
LayerMask seen();
void read(const Json& table);
}  // namespace layers

template <>
struct FieldTraits<LayerMask> {
    static void read(LayerMask& field, const Json& from, FieldSource& source);
    static void print(const LayerMask& field, std::string& to);
};
