#pragma once
#include <string>

#include "engine/core/field.h"

/// The name of a sound event as scene data sets it. One that no sound bank has is a mistake in the
/// file, found when the file is read and not only when it should sound.
struct SoundName : std::string {
    using std::string::string;
    using std::string::operator=;
};

template <>
struct FieldTraits<SoundName> {
    static void read(SoundName& field, const Json& from, FieldSource& source);
    static void print(const SoundName& field, std::string& to) { to += field; }
};
