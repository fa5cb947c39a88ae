#pragma once
#include <string>
#include <string_view>

#include "engine/animation/key_line.h"
#include "engine/animation/timed_rows.h"
#include "engine/scene/scene_object.h"

/// The first object in the tree with this name, or at this path from any of its objects on.
SceneObject* findIn(SceneObject& tree, std::string_view path);
/// The same without the root itself, which is "." or "".
SceneObject* findBelow(SceneObject& root, std::string_view path);

/// A value that clips and timelines animate, as a file names it: "Light.range" is a field of a
/// component, "on", "position", "rotation" and "scale" belong to the object itself. Both may
/// have the name of an object below before them: "Lamp/Light.range", "Lamp/on".
struct AnimatedField {
    enum class Member { none, on, position, rotation, scale, field };

    std::string name;  // as written
    std::string object;
    Member member = Member::none;
    const Type* type = nullptr;
    const Field* field = nullptr;

    /// Says what is wrong with the name and answers one without a member.
    static AnimatedField read(std::string_view name, RecordReader& file);
    /// Rows of [time, value], each value written as in a scene file.
    KeyLine readKeys(const std::vector<Timed<AnyValue>>& rows, bool cyclic,
                     RecordReader& file) const;
    bool jumps() const;
};

/// An animated field of a living object.
class FieldLink {
public:
    FieldLink() = default;
    /// Finds the place; stays empty when the object or its component isn't there.
    FieldLink(const AnimatedField& field, SceneObject& root);

    explicit operator bool() const { return object && (field->member != Member::field || part); }
    Vec4 get() const;
    void set(Vec4 value) const;

private:
    using Member = AnimatedField::Member;
    const AnimatedField* field = nullptr;
    Ref<SceneObject> object;
    Ref<Component> part;
};
