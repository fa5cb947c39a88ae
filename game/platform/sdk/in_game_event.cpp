/*
 * Turns events into compact JSON by appending text, without a JSON tree. Each add() converts its
 * value to finished JSON and passes it to addText(), which places the comma and the key. The
 * ToJson() methods chain these calls, so members appear in the order of the calls.
 */
#include "game/platform/sdk/in_game_event.h"

#include <charconv>
#include <cmath>

#include "engine/core/log.h"

namespace Halvane {
namespace {

std::string quoted(std::string_view value) {
    return '"' + InGameEvent::EscapeJSONString(value) + '"';
}

}  // namespace

std::string InGameEvent::EscapeJSONString(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '"') escaped += '\\';
        escaped += c;
    }
    return escaped;
}

// The text must already be valid JSON: strings arrive here quoted, numbers and lists as they are.
EventJson& EventJson::addText(std::string_view key, std::string_view text) {
    if (!members.empty()) members += ',';
    members += text::join('"', key, "\":", text);
    return *this;
}

EventJson& EventJson::add(std::string_view key, double value) {
    // Not every reader of these events knows exponents.
    char digits[400];
    // Fixed notation writes 1e21 as a 1 with 21 zeros. The longest double takes fewer than 330
    // characters this way, so the buffer suffices and the error code needn't be checked.
    const char* end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr;
    // JSON has no infinity or NaN, so these become 0.
    return addText(key, std::isfinite(value) ? std::string_view(digits, end) : "0");
}
EventJson& EventJson::add(std::string_view key, bool value) {
    return addText(key, value ? "true" : "false");
}

EventJson& EventJson::add(std::string_view key, const std::optional<std::string>& value,
                          std::optional<std::string_view> declaredDefault) {
    // With a default of "", an empty text is left out; without a declared default it is written as
    // "".
    if (!value || (declaredDefault && *value == *declaredDefault)) return *this;
    return addText(key, quoted(*value));
}

// An empty list is still written, as [], unlike a missing text.
EventJson& EventJson::add(std::string_view key, const std::vector<std::string>& values) {
    std::string list;
    for (const std::string& value : values) list += (list.empty() ? "" : ",") + quoted(value);
    return addText(key, '[' + list + ']');
}

// The map iterates in key order, so equal maps give equal text.
EventJson& EventJson::add(std::string_view key, const std::map<std::string, std::string>& values) {
    std::string pairs;
    for (const auto& [name, value] : values)
        pairs += text::join(pairs.empty() ? "" : ",", '"', name, "\":", quoted(value));
    return addText(key, '{' + pairs + '}');
}

std::string FirstTimeUserExperienceStepComplete::ToJson() const {
    return EventJson()
        .add("stepNumber", stepNumber)
        .add("stepName", stepName)
        .add("stepDesc", stepDesc, "")
        .text();
}

std::string ProgressCheckpointComplete::ToJson() const {
    return EventJson()
        .add("checkpointNumber", checkpointNumber)
        .add("checkpointName", checkpointName)
        .add("checkpointType", checkpointType)
        .add("checkpointDesc", checkpointDesc, "")
        .text();
}

}  // namespace Halvane
