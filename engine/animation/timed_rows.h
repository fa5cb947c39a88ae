#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/record_reader.h"
#include "engine/scene/component.h"

// Rows that animator and timeline files are made of.

/// Where the reader of a file stands while this lives.
class ReadingAt {
public:
    ReadingAt(FieldSource& file, std::string step) : file(file) { file.enter(std::move(step)); }
    ~ReadingAt() { file.leave(); }
    ReadingAt(const ReadingAt&) = delete;

private:
    FieldSource& file;
};

/// A row [time, value].
template <class V>
struct Timed {
    float time = 0;
    V value{};
};

template <class V>
struct FieldTraits<Timed<V>> {
    static void read(Timed<V>& field, const Json& from, FieldSource& source) {
        if (from.list().size() != 2 || !from.list()[0].isNumber())
            return source.wrong("[time, value]", from);
        field.time = from.list()[0].toFloat();
        FieldTraits<V>::read(field.value, from.list()[1], source);
    }
    static void print(const Timed<V>&, std::string&) {}
};

/// A value whose kind is only known when the rest of the file has been read.
struct AnyValue {
    Json json;
};
template <>
struct FieldTraits<AnyValue> {
    static void read(AnyValue& field, const Json& from, FieldSource&) { field.json = from; }
    static void print(const AnyValue&, std::string&) {}
};

/// A call by name at a moment: [time, "Operation"] or [time, "Operation", argument]. The argument
/// is true or false, a number, a text, [x, y, z], {"colour": "#ff8800"} or {"object": "Name"}.
struct TimedCall {
    float time = 0;
    std::string operation;
    CallArgument argument;
    std::string object;  // the name of the one to hand over
};
template <>
struct FieldTraits<TimedCall> {
    static void read(TimedCall& field, const Json& from, FieldSource& source);
    static void print(const TimedCall&, std::string&) {}
};
