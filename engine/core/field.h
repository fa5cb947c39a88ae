#pragma once
#include <array>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/curve.h"
#include "engine/core/for_each.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/type.h"

/// What a field's reader asks of whoever reads the data. It knows the place in the file, so a
/// mistake becomes one line: file, object, component, field, what was expected.
class FieldSource {
public:
    /// Says that the present value should have been something else. Reading goes on.
    virtual void wrong(std::string_view expected, const Json& found) = 0;
    /// The object (type: SceneObject) or component that a text names; says so itself when there
    /// is none, and answers nullptr then.
    virtual Tracked* find(std::string_view name, const Type& type) = 0;
    /// Adds a step to the place while a member or element is read.
    virtual void enter(std::string step) = 0;
    virtual void leave() = 0;

protected:
    ~FieldSource() = default;
};

/// Follows references when a tree of objects is copied: what points into the old tree points to
/// the same place in the new one.
class CopyMap {
public:
    virtual Tracked* counterpart(Tracked* original) = 0;

protected:
    ~CopyMap() = default;
};

/// How the fields of one C++ type are read, copied and printed; shared by all of them.
struct FieldKind {
    void (*read)(void* field, const Json& from, FieldSource& source);
    void (*copy)(void* to, const void* from);
    void (*remap)(void* field, CopyMap& map);  // none when it holds no references
    void (*print)(const void* field, std::string& to);
    int floats;  // how many floats stand at the field's place; 0 when it can't be animated so
};

/// One specialisation for each type that a field can have.
template <class V>
struct FieldTraits {
    static_assert(!sizeof(V*),
                  "scene data can't set a field of this type: see engine/core/field.h");
};

template <class V>
concept HoldsReferences = requires(V& field, CopyMap& map) {
    FieldTraits<V>::remap(field, map);
};

template <class V>
inline constexpr FieldKind fieldKind = {
    [](void* field, const Json& from, FieldSource& source) {
        FieldTraits<V>::read(*static_cast<V*>(field), from, source);
    },
    [](void* to, const void* from) { *static_cast<V*>(to) = *static_cast<const V*>(from); },
    [] {
        if constexpr (HoldsReferences<V>)
            return +[](void* field, CopyMap& map) {
                FieldTraits<V>::remap(*static_cast<V*>(field), map);
            };
        else
            return static_cast<void (*)(void*, CopyMap&)>(nullptr);
    }(),
    [](const void* field, std::string& to) {
        FieldTraits<V>::print(*static_cast<const V*>(field), to);
    },
    [] {
        if constexpr (requires { FieldTraits<V>::floats; })
            return FieldTraits<V>::floats;
        else
            return 0;
    }(),
};

#define PLAIN_FIELD(V, floatCount)                             \
    template <>                                                \
    struct FieldTraits<V> {                                    \
        static constexpr int floats = floatCount;              \
        static void read(V& field, const Json&, FieldSource&); \
        static void print(const V& field, std::string& to);    \
    };
PLAIN_FIELD(bool, 0)
PLAIN_FIELD(int, 0)
PLAIN_FIELD(std::int64_t, 0)
PLAIN_FIELD(float, 1)
PLAIN_FIELD(double, 0)
PLAIN_FIELD(std::string, 0)
PLAIN_FIELD(Vec2, 2)
PLAIN_FIELD(Vec3, 3)
PLAIN_FIELD(Vec4, 4)
PLAIN_FIELD(Colour, 4)
PLAIN_FIELD(Quat, 0)  // written as three Euler angles
PLAIN_FIELD(Curve, 0)
#undef PLAIN_FIELD

namespace fields {
/// Reads the members of a table into the fields of a component or record.
void readAll(void* owner, const Type& type, const Json& from, FieldSource& source);
void printAll(const void* owner, const Type& type, std::string& to);
void remapAll(void* owner, const Type& type, CopyMap& map);
}  // namespace fields

template <class T>
struct FieldTraits<Ref<T>> {
    static void read(Ref<T>& field, const Json& from, FieldSource& source) {
        field = nullptr;
        if (from.isNull()) return;
        if (!from.isText()) return source.wrong("the name of an object or template", from);
        if (!from.text().empty()) field = Ref<T>::known(source.find(from.text(), typeOf<T>()));
    }
    static void remap(Ref<T>& field, CopyMap& map) {
        if (auto* thing = reinterpret_cast<Tracked*>(field.get()))
            field = Ref<T>::known(map.counterpart(thing));
    }
    static void print(const Ref<T>& field, std::string& to) {
        const auto* thing = reinterpret_cast<const Tracked*>(field.get());
        to += thing ? thing->path() : "none";
    }
};

template <class List>
struct ListField {
    using Element = std::remove_cvref_t<decltype(std::declval<List&>()[0])>;
    static void readElement(Element& element, int index, const Json& from, FieldSource& source) {
        source.enter('[' + std::to_string(index) + ']');
        FieldTraits<Element>::read(element, from, source);
        source.leave();
    }
    static void remap(List& list, CopyMap& map) requires HoldsReferences<Element> {
        for (Element& element : list) FieldTraits<Element>::remap(element, map);
    }
    static void print(const List& list, std::string& to) {
        to += '[';
        const char* between = "";
        for (const Element& element : list) {
            to += between;
            FieldTraits<Element>::print(element, to);
            between = ", ";
        }
        to += ']';
    }
};

template <class V>
struct FieldTraits<std::vector<V>> : ListField<std::vector<V>> {
    static_assert(!std::is_same_v<V, bool>, "use std::vector<char> or an array of bool");
    static void read(std::vector<V>& field, const Json& from, FieldSource& source) {
        if (!from.isList() && !from.isNull()) return source.wrong("a list", from);
        field.clear();
        field.resize(from.list().size());
        for (std::size_t i = 0; i < field.size(); ++i)
            ListField<std::vector<V>>::readElement(field[i], int(i), from.list()[i], source);
    }
};

template <class V, std::size_t N>
struct FieldTraits<std::array<V, N>> : ListField<std::array<V, N>> {
    static void read(std::array<V, N>& field, const Json& from, FieldSource& source) {
        if (!from.isList() || from.list().size() > N)
            return source.wrong("a list of at most " + std::to_string(N), from);
        for (std::size_t i = 0; i < from.list().size(); ++i)
            ListField<std::array<V, N>>::readElement(field[i], int(i), from.list()[i], source);
    }
};

/// Lets scene data name the values of an enumeration; they must count up from 0:
///     enum class Shape { box, ball };
///     ENUM_NAMES(Shape, "box", "ball")
#define ENUM_NAMES(Enum, ...)                                 \
    inline std::span<const char* const> enumNames(Enum) {     \
        static constexpr const char* names[] = {__VA_ARGS__}; \
        return names;                                         \
    }

/// As scene data and the log name this value.
template <class E>
requires std::is_enum_v<E>
const char* enumName(E value) { return enumNames(value)[std::size_t(value)]; }

namespace fields {
/// The number behind an enumeration's name, or -1 after saying what was expected.
int readEnum(const Json& from, std::span<const char* const> names, FieldSource& source);
}  // namespace fields

template <class E>
requires std::is_enum_v<E>
struct FieldTraits<E> {
    static std::span<const char* const> names() {
        if constexpr (requires { enumNames(E{}); }) return enumNames(E{});
        return {};
    }
    static void read(E& field, const Json& from, FieldSource& source) {
        const int value = fields::readEnum(from, names(), source);
        if (value >= 0) field = E(value);
    }
    static void print(const E& field, std::string& to) {
        const auto index = std::size_t(field);
        if (index < names().size())
            to += names()[index];
        else
            text::append(to, int(field));
    }
};

/// A plain struct inside a component's fields. Its members are told once, beside its users:
///     RECORD(Spawn, FIELDS(place, delay))
template <class R>
requires std::is_class_v<R>
struct FieldTraits<R> {
    static void read(R& field, const Json& from, FieldSource& source) {
        if (!from.isTable()) return source.wrong("a table", from);
        fields::readAll(&field, typeOf<R>(), from, source);
    }
    static void remap(R& field, CopyMap& map) { fields::remapAll(&field, typeOf<R>(), map); }
    static void print(const R& field, std::string& to) {
        fields::printAll(&field, typeOf<R>(), to);
    }
};

#define FIELD_ENTRY(member) \
    Field { #member, offsetof(Self, member), &fieldKind < decltype(Self::member)> }

/// The fields that scene data may set, inside COMPONENT or RECORD.
#define FIELDS(...)                                                       \
    {                                                                     \
        static constexpr Field list[] = {EACH(FIELD_ENTRY, __VA_ARGS__)}; \
        type.fields = list;                                               \
    }

#define RECORD(Name, ...) RECORD_AT(__LINE__, Name, __VA_ARGS__)
#define RECORD_AT(line, Name, ...) RECORD_TOLD(line, Name, __VA_ARGS__)
#define RECORD_TOLD(line, Name, ...)                           \
    [[maybe_unused]] static const bool recordTold##line = [] { \
        using Self = Name;                                     \
        Type& type = typeEntry<Name>;                          \
        type.name = #Name;                                     \
        __VA_ARGS__                                            \
        return true;                                           \
    }();
