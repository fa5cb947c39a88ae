/*
 * Keeps a table of named values in memory and mirrors it in one JSON file. Getters and setters go
 * through values(), which loads the file on the first call and again once data::folder() names
 * another folder. A change goes into the table first, and then the whole table is written out.
 */
#include "engine/data/preferences.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/data/data_folder.h"

namespace {

constexpr const char* fileName = "preferences.json";

/// The values of the present data folder; read again when the folder changes.
Json& values() {
    static std::filesystem::path from;
    static Json all;
    if (from == data::folder()) return all;
    from = data::folder();
    // Emptied before the file is looked at, so a folder without one starts empty and not with the
    // values of the folder before.
    all = Json::Table{};
    std::error_code ignored;
    if (!std::filesystem::exists(from / fileName, ignored)) return all;
    const auto content = data::read(from / fileName);
    // Stands when there is no content; with content the parser is handed it to report through, and
    // an empty text counts as success.
    std::string error = "can't be read";
    Json stored = content ? Json::parse(*content, error) : Json();
    if (error.empty() && !stored.isTable()) error = "expected a table";
    if (error.empty()) {
        all = std::move(stored);
    } else {
        logError(fileName, ": ", error, "; starting with none, the old file is kept as ", fileName,
                 ".broken");
        // Moved aside because the next change writes a new file under the old name.
        std::filesystem::rename(from / fileName, from / (std::string(fileName) + ".broken"),
                                ignored);
    }
    return all;
}

// A value of the wrong kind is logged and answered with a static null, so that the getter's
// fallback steps in; an absent one goes the same way without a message.
const Json& read(std::string_view name, bool (Json::*isRight)() const, const char* expected) {
    static const Json none;
    const Json& value = values()[name];
    if (value.isNull() || (value.*isRight)()) return value;
    logError(fileName, ": ", name, ": expected ", expected, ", found ", value.kindName());
    return none;
}

void store(std::string_view name, Json value) {
    values().set(name, std::move(value));
    data::write(data::folder() / fileName, values().dump(2));
}

}  // namespace

bool preferences::has(std::string_view name) { return values().has(name); }

int preferences::getInt(std::string_view name, int fallback) {
    return read(name, &Json::isWhole, "a whole number").toInt(fallback);
}
float preferences::getFloat(std::string_view name, float fallback) {
    return read(name, &Json::isNumber, "a number").toFloat(fallback);
}
std::string preferences::getText(std::string_view name, std::string_view fallback) {
    return read(name, &Json::isText, "a text").toText(fallback);
}

void preferences::set(std::string_view name, int value) { store(name, value); }
void preferences::set(std::string_view name, float value) { store(name, value); }
void preferences::set(std::string_view name, std::string_view value) { store(name, value); }

void preferences::remove(std::string_view name) {
    Json::Table left;
    for (const auto& member : values().table())
        if (member.first != name) left.push_back(member);
    // Equal sizes mean that no member had the name, so the file is left alone.
    if (left.size() == values().table().size()) return;
    values() = std::move(left);
    data::write(data::folder() / fileName, values().dump(2));
}
