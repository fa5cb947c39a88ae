/*
 * Turns a JSON row of a time, an operation and perhaps an argument into a TimedCall. A row of
 * another shape is reported to the source and leaves the field as it was.
 */
#include "engine/animation/timed_rows.h"

#include "engine/scene/call_list.h"

namespace {

void readArgument(TimedCall& call, const Json& from, FieldSource& source) {
    if (const Json* object = from.find("object")) {
        // The null pointer only sets the kind of the argument; the name is kept beside it, to be
        // looked up when the call is made.
        call.argument = static_cast<SceneObject*>(nullptr);
        call.object = object->toText();
    } else if (const Json* colour = from.find("colour")) {
        FieldTraits<Colour>::read(call.argument.emplace<Colour>(), *colour, source);
    } else {
        FieldTraits<CallArgument>::read(call.argument, from, source);
    }
}

}  // namespace

void FieldTraits<TimedCall>::read(TimedCall& field, const Json& from, FieldSource& source) {
    const Json::List& row = from.list();
    if (row.size() < 2 || row.size() > 3 || !row[0].isNumber() || !row[1].isText())
        return source.wrong("[time, \"Operation\"] or [time, \"Operation\", argument]", from);
    field.time = row[0].toFloat();
    field.operation = row[1].toText();
    if (row.size() == 3) readArgument(field, row[2], source);
}
