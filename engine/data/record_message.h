#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// The byte layer of stored records: messages of the .NET Remoting Binary Format (MS-NRBF), as far
// as plain records, lists and tables of them need it. A message is a row of objects; each has a
// number by which the others refer to it. Game code uses record_codec.h.

/// Why a message can't be read.
class RecordError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What a class says about one of its members.
struct MemberType {
    enum Kind : std::uint8_t { primitive = 0, text = 1, systemClass = 3, ownClass = 4, texts = 6 };
    enum Primitive : std::uint8_t { boolean = 1, whole = 8, single = 11 };

    Kind kind;
    Primitive of = {};      // only for primitives
    std::string className;  // not for primitives

    /// The format's own classes are known by their names.
    static MemberType object(std::string className);
    static MemberType arrayOf(const MemberType& element);
};

class MessageWriter {
public:
    using Id = std::int32_t;
    struct Member {
        std::string_view name;
        MemberType type;
    };

    /// Everything but the format's own classes belongs to `library`.
    explicit MessageWriter(std::string_view library);

    /// A class as the names of lists and tables write it: with its library, in brackets.
    std::string fullName(std::string_view className) const;

    /// Opens an object of a class; its members' values must follow in order. `describe` gives the
    /// members and is asked only for the first object of each class.
    void beginObject(Id id, std::string_view className,
                     const std::function<std::vector<Member>()>& describe);
    /// Opens an array; `length` elements must follow.
    void beginArray(Id id, const MemberType& element, std::int32_t length);

    void put(bool value);
    void put(std::int32_t value);
    void put(float value);
    void put(std::string_view text);
    void putNothing(std::int32_t times = 1);
    /// Refers to an object that `write` writes once all that was asked for before it is written.
    void putLater(std::function<void(Id)> write);

    /// For an object that stands in its owner's place instead of being referred to.
    Id idInPlace() { return -nextId++; }

    /// Writes what still waits and ends the message.
    std::vector<std::uint8_t> finish();

    static constexpr Id root = 1;

private:
    void byte(std::uint8_t value) { bytes.push_back(value); }
    void name(std::string_view value);
    void describeType(const MemberType& type);

    std::string library;
    std::vector<std::uint8_t> bytes;
    std::vector<std::function<void()>> waiting;
    std::unordered_map<std::string, Id> describedBy;  // the first object of each class
    Id nextId = 3;                                    // after the root and the library
};

/// Reads a whole message at once and checks it: every count, length and reference. Texts and
/// names are views into the message's bytes, so these must outlive the reader. Whatever isn't as
/// the caller expects it throws RecordError.
class MessageReader {
public:
    struct Nothing {
        std::int32_t times;  // in an array: how many elements in a row
    };
    struct Link {
        std::int32_t id;
    };
    using Value = std::variant<Nothing, bool, std::int32_t, float, std::string_view, Link>;
    struct Object;

    MessageReader(std::span<const std::uint8_t> message, std::string_view library);

    Value root() const { return Link{rootId}; }

    static bool isNothing(const Value& value) { return std::holds_alternative<Nothing>(value); }
    /// A bool, whole number or float.
    template <class T>
    T get(const Value& value) const {
        if (const T* found = std::get_if<T>(&value)) return *found;
        throw RecordError("a member holds another kind of value");
    }
    /// An unset text reads as an empty one.
    std::string text(const Value& value) const;
    /// An object of this class; what stands in brackets behind a class name doesn't count.
    const Object& object(const Value& value, std::string_view className) const;
    /// The elements of an array, up to its empty room.
    std::span<const Value> array(const Value& value) const;
    /// The first elements of an array, with its empty room.
    std::vector<Value> array(const Value& value, std::int32_t count) const;

    /// The value of a member, or none.
    const Value* find(const Object& object, std::string_view member) const;
    const Value& member(const Object& object, std::string_view member) const;

private:
    struct Class {
        struct Member {
            std::string_view name;
            std::uint8_t kind = 0, primitive = 0;
        };
        std::string_view name;
        std::string_view library;  // empty for the format's own classes
        std::vector<Member> members;
    };

    std::span<const std::uint8_t> take(std::size_t count);
    std::uint8_t byte() { return take(1)[0]; }
    std::int32_t whole();
    std::string_view name();

    Value value();
    Value primitive(std::uint8_t kind);
    Value objectOf(const Class& type, std::int32_t id);
    Value arrayOf(std::int32_t length, std::int32_t id);
    Object& begin(std::int32_t id);
    const Class& describeClass(std::int32_t id, bool own);
    std::uint8_t describeType(std::uint8_t kind);
    std::string_view libraryName(std::int32_t id) const;
    const Object& linked(const Value& value) const;
    void unfold(std::size_t amount) const;

    std::string_view library;
    std::span<const std::uint8_t> left;
    std::int32_t rootId = 0;
    int depth = 0;
    mutable std::size_t mayUnfold;  // how much more the caller may read out of it
    std::unordered_map<std::int32_t, std::string_view> libraries, texts;
    std::unordered_map<std::int32_t, Class> classes;  // by the first object of each
    std::unordered_map<std::int32_t, Object> objects;
};

struct MessageReader::Object {
    const Class* type = nullptr;  // none for arrays
    std::vector<Value> values;
    std::int32_t length = 0;  // of an array, with the empty room behind its values
};
