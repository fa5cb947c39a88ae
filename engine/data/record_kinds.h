/*
 * Maps C++ types to their stored form at compile time and hides them behind plain function
 * pointers at run time. How<T> has the typed code, kind<T> wraps it into a Kind that takes void
 * pointers, and memberOf ties a Kind to a name and an offset inside a struct. A Class is a row of
 * such members, so writeRecord and readRecord can walk a struct without being templates. Lists and
 * tables pass on the Kind of their elements, which is how nested types are reached.
 */
#pragma once
#include <map>
#include <type_traits>

#include "engine/data/record_message.h"

// How each type of a record's members is stored; record_codec.h builds on it.

namespace stored {

/// The reader and writer of one type.
struct Kind {
    // Needs the writer because the name of a list or table includes the library of its element's
    // class.
    MemberType (*type)(const MessageWriter& to);
    /// Without a value it writes what an element holds that only keeps room in a list.
    void (*write)(MessageWriter& to, const void* value);
    // `value` must point to a constructed object of the type that the Kind was made for, as it is
    // assigned to.
    void (*read)(const MessageReader& from, const MessageReader::Value& stored, void* value);
};

struct Member {
    std::string_view name;
    // In bytes from the start of the struct; added to the record's address to reach the member.
    std::size_t offset;
    const Kind* kind;
};

struct Class {
    std::string_view name;
    // A view of the static array in the Record specialisation, in the order of the message; empty
    // for an enumeration.
    std::span<const Member> members;
};

/// The class of a struct or enumeration; STORED_RECORD and STORED_ENUM specialise it.
template <class T>
struct Record;

void writeRecord(MessageWriter& to, MessageWriter::Id id, const Class& type, const void* record);
/// Returns how many of the members the message has; the others are left alone.
int readRecord(const MessageReader& from, const MessageReader::Value& stored, const Class& type,
               void* record);

void writeEnum(MessageWriter& to, const Class& type, std::int32_t value);
std::int32_t readEnum(const MessageReader& from, const MessageReader::Value& stored,
                      const Class& type);

// A vector without its type: element i stands at first + i * size, so records of 24 bytes begin at
// 0, 24 and 48.
struct Elements {
    const char* first;
    std::size_t count, size;
};
MemberType listType(const MessageWriter& to, const Kind& element);
void writeList(MessageWriter& to, const Kind& element, Elements elements);
std::vector<MessageReader::Value> readList(const MessageReader& from,
                                           const MessageReader::Value& stored);

// Both members point into the map that is being written, not to copies.
struct Pair {
    std::string_view key;
    const void* value;
};
MemberType tableType(const MessageWriter& to, const Kind& element);
void writeTable(MessageWriter& to, const Kind& element, std::vector<Pair> pairs);
std::vector<std::pair<std::string, MessageReader::Value>> readTable(
    const MessageReader& from, const MessageReader::Value& stored);

/// `type`, `write` and `read` of a type, as in Kind.
template <class T>
struct How;

// One constant per type. Being inline, it has a single address throughout the program, which
// Member and the late writers can keep.
template <class T>
inline constexpr Kind kind = {
    How<T>::type,
    [](MessageWriter& to, const void* value) { How<T>::write(to, static_cast<const T*>(value)); },
    [](const MessageReader& from, const MessageReader::Value& stored, void* value) {
        How<T>::read(from, stored, *static_cast<T*>(value));
    },
};

template <class T>
constexpr Member memberOf(std::string_view name, std::size_t offset) {
    return {name, offset, &kind<T>};
}

template <class T, MemberType::Primitive code>
struct Primitive {
    static MemberType type(const MessageWriter&) { return {MemberType::primitive, code, {}}; }
    // Spare room gets false or 0, since a primitive has no form for nothing.
    static void write(MessageWriter& to, const T* value) { to.put(value ? *value : T{}); }
    static void read(const MessageReader& from, const MessageReader::Value& stored, T& value) {
        value = from.get<T>(stored);
    }
};
template <>
struct How<bool> : Primitive<bool, MemberType::boolean> {};
template <>
struct How<std::int32_t> : Primitive<std::int32_t, MemberType::whole> {};
template <>
struct How<float> : Primitive<float, MemberType::single> {};

template <>
struct How<std::string> {
    // MemberType::object turns this very name into the kind `text`, not into a class.
    static MemberType type(const MessageWriter&) { return MemberType::object("System.String"); }
    static void write(MessageWriter& to, const std::string* text) {
        if (text)
            to.put(std::string_view(*text));
        else
            to.putNothing();
    }
    static void read(const MessageReader& from, const MessageReader::Value& stored,
                     std::string& text) {
        text = from.text(stored);
    }
};

/// Structs and enumerations stand in their owner's place.
template <class T>
struct How {
    // The general case, for types without a specialisation of How. It needs STORED_RECORD or
    // STORED_ENUM for the type, as Record<T> has no definition otherwise.
    static MemberType type(const MessageWriter&) {
        return MemberType::object(std::string(Record<T>::type.name));
    }
    static void write(MessageWriter& to, const T* value) {
        if constexpr (std::is_enum_v<T>)
            writeEnum(to, Record<T>::type, value ? std::int32_t(*value) : 0);
        else
            writeRecord(to, to.idInPlace(), Record<T>::type, value);
    }
    static void read(const MessageReader& from, const MessageReader::Value& stored, T& value) {
        // A stored nothing resets the value to T's defaults, whereas a member that the message
        // lacks keeps what it has.
        if (from.isNothing(stored))
            value = T();
        else if constexpr (std::is_enum_v<T>)
            value = T(readEnum(from, stored, Record<T>::type));
        else
            readRecord(from, stored, Record<T>::type, &value);
    }
};

template <class T>
struct How<std::vector<T>> {
    static MemberType type(const MessageWriter& to) { return listType(to, kind<T>); }
    static void write(MessageWriter& to, const std::vector<T>* list) {
        if (!list) return to.putNothing();
        writeList(to, kind<T>,
                  {reinterpret_cast<const char*>(list->data()), list->size(), sizeof(T)});
    }
    static void read(const MessageReader& from, const MessageReader::Value& stored,
                     std::vector<T>& list) {
        // A stored list replaces the one in the defaults; an absent one doesn't get here, so its
        // default stays. New elements start from T's own defaults, which fill in for members that
        // the message lacks.
        list.clear();
        for (const auto& element : readList(from, stored))
            kind<T>.read(from, element, &list.emplace_back());
    }
};

template <class T>
struct How<std::map<std::string, T>> {
    static MemberType type(const MessageWriter& to) { return tableType(to, kind<T>); }
    static void write(MessageWriter& to, const std::map<std::string, T>* table) {
        if (!table) return to.putNothing();
        std::vector<Pair> pairs;
        // The binding is a reference, so &value is the address of the map's own entry. That of a
        // copy would be gone before the late writer runs.
        for (const auto& [key, value] : *table) pairs.push_back({key, &value});
        writeTable(to, kind<T>, std::move(pairs));
    }
    static void read(const MessageReader& from, const MessageReader::Value& stored,
                     std::map<std::string, T>& table) {
        table.clear();
        // A key that is stored twice is read into the same entry again.
        for (const auto& [key, value] : readTable(from, stored))
            kind<T>.read(from, value, &table[key]);
    }
};

}  // namespace stored
