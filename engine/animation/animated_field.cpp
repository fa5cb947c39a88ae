/*
 * Turns the name of an animated value into a place in a living object, and carries values to and
 * from it. AnimatedField::read takes the name apart and readKeys makes a KeyLine of the rows; a
 * FieldLink then looks for the object and component below a root. Switches, numbers, vectors and
 * rotations all travel as a Vec4. A link keeps only a pointer to its AnimatedField, which
 * therefore has to outlive it.
 */
#include "engine/animation/animated_field.h"

#include <cstring>

SceneObject* findIn(SceneObject& tree, std::string_view path) {
    if (path == tree.name) return &tree;
    const std::size_t length = tree.name.size();
    // An equal path was answered above, so one that starts with the name is longer and has a
    // character at this place. For "Lamp", the path "Lamp/Bulb" goes on with "Bulb", while
    // "Lamps/Bulb" doesn't match.
    if (path.starts_with(tree.name) && path[length] == '/')
        if (SceneObject* found = tree.child(path.substr(length + 1))) return found;
    // Depth first: of several objects that match, the first on this way wins.
    for (SceneObject& child : tree.children())
        if (SceneObject* found = findIn(child, path)) return found;
    return nullptr;
}

SceneObject* findBelow(SceneObject& root, std::string_view path) {
    if (path.empty() || path == ".") return &root;
    for (SceneObject& child : root.children())
        if (SceneObject* found = findIn(child, path)) return found;
    return nullptr;
}

AnimatedField AnimatedField::read(std::string_view name, RecordReader& file) {
    static constexpr std::pair<std::string_view, Member> own[] = {
        {"on", Member::on},
        {"position", Member::position},
        {"rotation", Member::rotation},
        {"scale", Member::scale},
    };
    AnimatedField result{.name = std::string(name)};
    // Cuts at the last slash: "Hall/Lamp/Light.range" gives the object "Hall/Lamp" and leaves
    // "Light.range".
    if (const auto slash = name.rfind('/'); slash != name.npos) {
        result.object = name.substr(0, slash);
        name.remove_prefix(slash + 1);
    }
    for (const auto& [known, member] : own)
        if (name == known) result.member = member;
    if (result.member != Member::none) return result;

    const auto dot = name.find('.');
    result.type = types::find(name.substr(0, dot));
    if (result.type && dot != name.npos) result.field = result.type->field(name.substr(dot + 1));
    const FieldKind* kind = result.field ? result.field->kind : nullptr;
    // The member is still none here, so jumps() judges by the field alone and lets switches and
    // whole numbers in. After a complaint it stays none.
    if (kind && (kind->floats > 0 || result.jumps()))
        result.member = Member::field;
    else
        file.wrong(
            "\"Component.field\" with a switch or numbers in it, or one of on, position, "
            "rotation and scale",
            Json(result.name));
    return result;
}

bool AnimatedField::jumps() const {
    return member == Member::on ||
           (field && (field->kind == &fieldKind<bool> || field->kind == &fieldKind<int>));
}

namespace {

/// All kinds of animated values pass through four floats.
Vec4 load(const FieldKind& kind, const void* from) {
    // Floats that the kind doesn't have stay 0.
    Vec4 value{0};
    if (&kind == &fieldKind<bool>)
        value.x = *static_cast<const bool*>(from);
    else if (&kind == &fieldKind<int>)
        value.x = float(*static_cast<const int*>(from));
    else
        std::memcpy(&value.x, from, std::size_t(kind.floats) * sizeof(float));
    return value;
}

// The way back from load: a switch is on from 0.5, and a whole number is rounded, so 1.6 becomes
// 2.
void store(const FieldKind& kind, Vec4 value, void* to) {
    if (&kind == &fieldKind<bool>)
        *static_cast<bool*>(to) = value.x >= 0.5f;
    else if (&kind == &fieldKind<int>)
        *static_cast<int*>(to) = int(std::lround(value.x));
    else
        std::memcpy(to, &value.x, std::size_t(kind.floats) * sizeof(float));
}

// Rotations count as Vec3 because files and keys hold them as Euler angles.
const FieldKind& kindOf(const AnimatedField& field) {
    if (field.member == AnimatedField::Member::field) return *field.field->kind;
    return field.member == AnimatedField::Member::on ? fieldKind<bool> : fieldKind<Vec3>;
}

}  // namespace

KeyLine AnimatedField::readKeys(const std::vector<Timed<AnyValue>>& rows, bool cyclic,
                                RecordReader& file) const {
    if (member == Member::none) return {};
    std::vector<KeyLine::Key> keys;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const ReadingAt place(file, text::join('[', i, ']'));
        Vec4 buffer{0};
        // The buffer is plain memory here: a bool or int lies in its first bytes until load turns
        // it into a float.
        kindOf(*this).read(&buffer, rows[i].value.json, file);
        keys.push_back({rows[i].time, load(kindOf(*this), &buffer)});
    }
    // Values that jump are never blended, and cyclic has no effect on them.
    return jumps() ? KeyLine::steps(std::move(keys)) : KeyLine(std::move(keys), cyclic);
}

FieldLink::FieldLink(const AnimatedField& wanted, SceneObject& root)
    : field(&wanted), object(findBelow(root, wanted.object)) {
    if (!object || field->member != Member::field) return;
    for (Component* component : object->components())
        if (!part && component->type().isA(*field->type)) part = component;
}

// Only for a link that is true: object and part are followed unchecked. A field without a member
// can still have a true link; it answers zeros, and set leaves the object alone.
Vec4 FieldLink::get() const {
    switch (field->member) {
        case Member::on: return Vec4(object->isOn());
        case Member::position: return Vec4(object->localPosition(), 0);
        case Member::rotation: return Vec4(toEuler(object->localRotation()), 0);
        case Member::scale: return Vec4(object->localScale(), 0);
        case Member::field: break;
        case Member::none: return Vec4(0);
    }
    return load(*field->field->kind, field->field->in(static_cast<const void*>(part.get())));
}

void FieldLink::set(Vec4 value) const {
    switch (field->member) {
        case Member::on: return object->setOn(value.x >= 0.5f);
        case Member::position: return object->setLocalPosition(Vec3(value));
        case Member::rotation: return object->setLocalRotation(fromEuler(Vec3(value)));
        case Member::scale: return object->setLocalScale(Vec3(value));
        case Member::field: break;
        case Member::none: return;
    }
    store(*field->field->kind, value, field->field->in(static_cast<void*>(part.get())));
}
