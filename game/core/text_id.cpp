/*
 * Checks text ids from scene data against the dialogue table while the scene is being read. An
 * empty id passes, as a field without a text.
 */
#include "game/core/text_id.h"

#include <unordered_set>

#include "engine/core/assets.h"
#include "game/core/dialogue_manager.h"

namespace {

/// Scenes are read before the DialogueManager is there.
bool isInTable(const std::string& id) {
    // Filled at the first check and kept for the whole run.
    static const std::unordered_set<std::string> ids = [] {
        const auto table = assets::read(assets::find("text", "dialogue", ".csv"));
        std::unordered_set<std::string> found;
        for (const std::string& record : DialogueManager::splitText(table.value_or(""), '@')) {
            // A record may begin with the line break after the last '@': "\r\nA1,Hello" gives
            // "A1".
            const auto start = record.find_first_not_of("\r\n");
            if (start != record.npos)
                found.insert(record.substr(start, record.find(',', start) - start));
        }
        return found;
    }();
    return ids.contains(id);
}

}  // namespace

void FieldTraits<TextId>::read(TextId& field, const Json& from, FieldSource& source) {
    FieldTraits<std::string>::read(field, from, source);
    if (!field.empty() && !isInTable(field)) source.wrong("the id of a text", from);
}
