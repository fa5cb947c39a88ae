/*
 * Keeps component classes by name and works out the line of ancestors of each. add() just notes a
 * class, since its base may not be filled in yet; resolveBases() links them later. After that
 * isA() needs one comparison, while field() and call() walk up the bases.
 */
#include "engine/core/type.h"

#include <cstdio>
#include <cstdlib>
#include <unordered_map>
#include <vector>

namespace types {
namespace {

struct Registry {
    std::unordered_map<std::string_view, Type*> byName;
    std::vector<Type*> unresolved;
};

// Filled by static initialisers in any order.
Registry& registry() {
    static Registry& all = *new Registry;
    return all;
}

[[noreturn]] void refuse(const char* name, const char* why) {
    std::fprintf(stderr, "Component %s: %s\n", name, why);
    std::abort();
}

void resolveOne(Type& type) {
    // The type's own entry is written last, so it marks the type as resolved, whether it was
    // reached from the list or through a derived class.
    if (type.ancestors[type.depth]) return;
    if (type.base) {
        if (!type.base->name) refuse(type.name, "its base has no COMPONENT line");
        resolveOne(const_cast<Type&>(*type.base));
        type.depth = type.base->depth + 1;
        // Depths run from 0 to 11, as ancestors has 12 places.
        if (type.depth >= Type::deepest) refuse(type.name, "descends from too many bases");
        for (int i = 0; i < type.depth; ++i) type.ancestors[i] = type.base->ancestors[i];
    }
    type.ancestors[type.depth] = &type;
}

}  // namespace

const Type* find(std::string_view name) {
    const auto found = registry().byName.find(name);
    return found == registry().byName.end() ? nullptr : found->second;
}

void add(Type& type) {
    if (!registry().byName.emplace(type.name, &type).second)
        refuse(type.name, "two classes have this name");
    registry().unresolved.push_back(&type);
}

void resolveBases() {
    for (Type* type : registry().unresolved) resolveOne(*type);
    registry().unresolved.clear();
}

}  // namespace types

const Field* Type::field(std::string_view wanted) const {
    // The nearest class wins: its own field hides one of the same name in a base.
    for (const Type* type = this; type; type = type->base)
        for (const Field& field : type->fields)
            if (wanted == field.name) return &field;
    return nullptr;
}

const Call* Type::call(std::string_view wanted) const {
    for (const Type* type = this; type; type = type->base)
        for (const Call& call : type->calls)
            if (wanted == call.name) return &call;
    return nullptr;
}
