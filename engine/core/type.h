#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/maths.h"

class Component;
class SceneObject;
struct FieldKind;

/// What a call by name can carry: nothing or one value.
using CallArgument =
    std::variant<std::monostate, bool, int, float, std::string, Vec3, Colour, SceneObject*>;

/// One field that scene data may set, clips may animate and the console may print.
struct Field {
    const char* name;
    std::uint32_t offset;
    const FieldKind* kind;

    void* in(void* owner) const { return static_cast<char*>(owner) + offset; }
    const void* in(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

/// One operation that can be called by name.
struct Call {
    const char* name;
    void (*run)(Component& on, const CallArgument& argument);
};

/// Everything the engine knows of a component class.
struct Type {
    static constexpr int deepest = 12;

    const char* name = nullptr;
    const Type* base = nullptr;
    Component* (*create)() = nullptr;  // none for an abstract class
    std::uint32_t hooks = 0;           // a bit per Hook that the class overrides
    int depth = 0;
    const Type* ancestors[deepest] = {};  // from the root to the type itself
    std::span<const Field> fields;        // its own; the base has its own list
    std::span<const Call> calls;

    bool isA(const Type& other) const { return ancestors[other.depth] == &other; }
    /// Also looks in the bases.
    const Field* field(std::string_view name) const;
    const Call* call(std::string_view name) const;
};

/// A class's entry, also for classes that are only declared yet.
template <class T>
inline constinit Type typeEntry{};
template <class T>
const Type& typeOf() {
    return typeEntry<T>;
}

namespace types {
/// By the class's name; nullptr when there is none.
const Type* find(std::string_view name);
void add(Type& type);
/// Fills in the ancestors of every class. Called once, before the first component is made.
void resolveBases();
}  // namespace types
