#pragma once
#include <string>

#include "engine/core/field.h"

/// The name of a flag or counter of the save record, as scene data sets it. All of them stand in
/// assets/settings/save_keys.json: one that doesn't is a mistake in the file, found when it is read.
struct SaveKey : std::string {
    using std::string::string;
    using std::string::operator=;
};

template <>
struct FieldTraits<SaveKey> {
    static void read(SaveKey& field, const Json& from, FieldSource& source);
    static void print(const SaveKey& field, std::string& to) { to += field; }
};
