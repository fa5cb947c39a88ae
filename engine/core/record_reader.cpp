/*
 * Turns a mistake found while reading into one log line, with a path built from the steps that
 * enter() pushed and leave() has not yet popped.
 */
#include "engine/core/record_reader.h"

void RecordReader::wrong(std::string_view expected, const Json& found) {
    report("", expected, found);
}

void RecordReader::report(std::string_view owner, std::string_view expected,
                          const Json& found) const {
    std::string place = text::join(file, ": ", owner);
    for (const std::string& step : steps) {
        // The steps events, [2] and name become events[2].name.
        if (&step != &steps.front() && step[0] != '[') place += '.';
        place += step;
    }
    if (!steps.empty()) place += ": ";
    const bool isPlain = found.isText() || found.isNumber() || found.isBool();
    std::string is = found.dump();
    // A list of up to 40 characters is shown in full; a longer one, or a table, gives its kind.
    if (!isPlain && (!found.isList() || is.size() > 40)) is = found.kindName();
    logError(place, "expected ", expected, ", found ", is);
}

Tracked* RecordReader::find(std::string_view name, const Type&) {
    wrong("no object here", Json(name));
    return nullptr;
}
