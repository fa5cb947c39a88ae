/*
 * Reads a save key from scene data as plain text, then reports it as wrong if the settings don't
 * list it.
 */
#include "game/core/save_key.h"

#include <unordered_set>

#include "engine/core/assets.h"

namespace {

bool isKnown(const std::string& key) {
    // Built at the first key that isn't empty and then kept, so later changes to the settings need
    // a restart.
    static const std::unordered_set<std::string> keys = [] {
        const Json places = assets::readJson(assets::find("settings", "save_keys"));
        std::unordered_set<std::string> found;
        for (const auto& [place, keysThere] : places.table())
            for (const Json& key : keysThere.list()) found.insert(key.toText());
        return found;
    }();
    return keys.contains(key);
}

}  // namespace

void FieldTraits<SaveKey>::read(SaveKey& field, const Json& from, FieldSource& source) {
    FieldTraits<std::string>::read(field, from, source);
    if (!field.empty() && !isKnown(field))
        source.wrong("a save key of settings/save_keys.json", from);
}
