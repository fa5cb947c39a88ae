#pragma once
#include <string>

#include "engine/core/field.h"

/// The id of a text in the text table, as scene data sets it. One that the table lacks is a mistake
/// in the file, found when the file is read.
struct TextId : std::string {
    using std::string::string;
    using std::string::operator=;
};

template <>
struct FieldTraits<TextId> {
    static void read(TextId& field, const Json& from, FieldSource& source);
    static void print(const TextId& field, std::string& to) { to += field; }
};
